#pragma once

#include "game/flow/ui_panel_game_state.h"
#include "game/items/character_views.h"
#include "rules/money/big_int_float.h"
#include "rules/tower/floor_record.h"

namespace Kelmar::inline Hoardkeep {

// A place of work in the tower: who works there, how well, and what it earns a second. It follows all of that by itself
// for as long as it exists.
class OverviewCharacterItemElement : public StateControl<ActiveInactiveState> {
public:
    void showFloor(const FloorRecord& floor);
    void showElevator(const std::string& mapID);
    void showBank(const std::string& mapID);

private:
    template <class Record, class Items>
    void followStation(const Record& records, const std::string& mapID, const Items& managers);
    template <class Items>
    void followCharacter(const Items& characters, Guid id);
    void updateCharacter(const Ref<const CharacterItem>& item);
    void followIncome(const Ref<Map<std::string, BigIntFloat>>& rates, const std::string& mapID, Procedure<> update);
    void updateIncomeLabel(const BigIntFloat& income, float share);

    Part<CharacterStateIconElement> characterIcon_{*this, ""};
    Part<CharacterSkillTimerStateElement> skillPanel_{*this, "skillPanel"};
    Part<StateControl<CurrencyType>> currencyType_{*this, "idleIcon", CurrencyType::Soft0};
    Property<std::string> name_{*this, "name"}, income_{*this, "income"}, percentage_{*this, "percentage"},
        sec_{*this, "sec"};
    Property<int> level_{*this, "level"};
    Ref<Registration> recordReg_, characterReg_;
    RegistrationGroup incomeRegs_;
};

// Everybody at work in the world on screen, with one button that starts all skills that are ready.
class OverviewUIPanel final : public AnimatedPanel<OverviewUIPanel> {
public:
    OverviewUIPanel();
    void showPanel() override;
    void hidePanel() override;

private:
    void followFloors(const std::string& mapID);
    void updateActivateButton();
    void onActivateButtonClicked();
    // Whose skills are ready, the managers first.
    std::vector<Guid> readyCharacters() const;

    Part<ButtonElement> cancelButton_{*this, "cancelButton"};
    Part<ActiveButton> activateButton_{*this, "activateButton"};
    Part<ScrollRectElement> scrollRect_{*this, "Scroll View"};
    Part<AutoExpandingUISequence<OverviewCharacterItemElement>> floorList_{scrollRect_, "overviewList"};
    Part<OverviewCharacterItemElement> bankManagerDisplay_{floorList_, "overview_bank_item"},
        elevatorManagerDisplay_{floorList_, "overview_elevator_item"};
    // The open floors, each as it was when its dragon came: money on a floor changes nothing here.
    const Ref<MutableSeq<Ref<const FloorRecord>>> unlockedFloorSeq_ = make<MutableSeq<Ref<const FloorRecord>>>();
    Ref<Registration> onFloorRecordChangeReg_;
    RegistrationGroup onCharactersRegs_;
};

class OverviewState final : public SheetState<OverviewState, OverviewUIPanel, HoardkeepState::UI_Overview> {};

}  // namespace Kelmar::inline Hoardkeep
