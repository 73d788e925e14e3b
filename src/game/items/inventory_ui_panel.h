#pragma once

#include "events/variable.h"
#include "game/flow/inventory_state_param.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/items/character_item_element.h"
#include "game/items/sort_buttons.h"

namespace Kelmar::inline Hoardkeep {

// The player chooses who works at one place of the tower, and takes the choice back there.
class InventoryState final : public UIPanelGameState<InventoryState> {
public:
    void onCharacterSelected(CharacterType type, Guid itemID);  // the empty id leaves the place free
    // For whoever left an empty nest to hatch somebody: when only one dragon can lie in it, there is nothing to choose.
    void fillNest();
    void physicalBackButton() override { goToState(HoardkeepState::Battle); }

private:
    HoardkeepState gameState() const override { return HoardkeepState::UI_Inventory; }
    MenuUIType showMenuUI() const override { return MenuUIType::TopBar; }
    UIPanelElement* myPanel() const override;
    bool enableMainCamera() const override { return true; }
    bool allowTutorial() const override { return true; }
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;

    int floor_ = 0;
};

// All dragons that could work on a floor, or all managers of one kind, with the one who works there now. They can be
// sorted, hired and sold here.
class InventoryUIPanel final : public AnimatedPanel<InventoryUIPanel> {
public:
    using Characters = Ref<Seq<Ref<const CharacterItem>>>;

    InventoryUIPanel();
    void showPanel(const InventoryStateParam& param);
    void showPanel() override;
    void hidePanel() override;
    CharacterType getCurrentState() const { return state_.currentState(); }
    void onClickSellButton(const Ref<const CharacterItem>& item);
    // The dragons that could work in the world of the place on show, the strongest first.
    const Characters& dragons() { return getSortedSeq(CharacterType::Dragon, Sorting::DPSDOWN); }

private:
    void showAssigned(const Guid& itemID);
    void followHirePrice();
    void updateHireManagerButton();
    std::string hireID() const;  // of the gacha that hires managers of the shown kind
    void onClickHireButton();
    void equipAllTower();

    void refreshSeq();
    const Characters& getSortedSeq(CharacterType type, Sorting sorting);
    Characters makeSortedSeq(CharacterType type, Sorting sorting) const;
    void sell(const Guid& itemID, float multiplier);
    void updateSale();

    const Ref<Variable<bool>> canSellDragons_ = make<Variable<bool>>();
    StateControl<CharacterType> state_;
    Part<StateControl<Awaken>> awaken_{*this, "awaken"};  // of the world on screen
    Part<ScrollRectElement> scrollRect_{*this, "scrollRect"};
    Part<SpriteElement> emptyIcon_{scrollRect_, "emptyIcon"};
    Part<AutoExpandingUISequence<CharacterItemElement>> characterList_{scrollRect_, "list"};
    Part<AssignedCharacterItemElement> assignedCharacter_{*this, "Assigned"};
    Part<ButtonElement> cancelButton_{*this, "cancelButton"}, equipAllButton_{*this, "equipAllButton"},
        unequipButton_{*this, "unequipButton"}, unequipAllButton_{*this, "unequipAllButton"};
    Part<StateButtonElement<ActiveInactiveState>> hireButton_{*this, "hireButton"};
    Property<std::string> cost_{hireButton_, "cost"}, currencyType_{hireButton_, "currencyType"};
    SortButtons sortButtons_;

    OrderedMap<CharacterType, Sorting> sortingDict_{{CharacterType::Dragon, Sorting::STARDOWN},
                                                    {CharacterType::BankManager, Sorting::STARDOWN},
                                                    {CharacterType::ElevatorManager, Sorting::STARDOWN}};
    std::map<std::tuple<CharacterType, Awaken, Sorting>, Characters> sortedSeqCache_;
    Ref<Registration> onDragonsReg_, onEmptyIconReg_, onAssignedCharacterUpdatedReg_, onGachaCountReg_,
        onSoftCurrencyUpdatedReg_;

public:
    const Ref<IVariable<bool>> canSellDragons = canSellDragons_;
};

}  // namespace Kelmar::inline Hoardkeep
