#pragma once

#include "game/campaigns/expedition_ui_panel.h"
#include "game/flow/screen_button.h"
#include "game/flow/ui_panel_game_state.h"
#include "game/menu/world_map_side_panel.h"
#include "game/shell/currency_item_element.h"
#include "game/shell/decorations.h"

namespace Kelmar::inline Hoardkeep {

// A world on the map. A closed one can be bought; a tap on an open one leads there.
class WorldButtonElement final : public ActiveButton {
public:
    explicit WorldButtonElement(Ref<const WorldInfo> info);
    const WorldInfo& info() const { return *info_; }
    void updateRecord(const WorldRecord& record);
    void updateCurrentWorldState(bool current);
    void setIslandUnlockable(bool unlockable) { unlockButton_.setEnabled(unlockable); }

private:
    void registerCurrencyReg();
    void updateUnlockButton();
    void onClickIsland();
    void onClickUnlock();

    Ref<const WorldInfo> info_;
    Part<ActiveButton> unlockButton_{*this, "unlockButton"};
    Part<StateControl<ActiveInactiveState>> displayText_{*this, "displayText", ActiveInactiveState::inactive};
    Property<std::string> unlockAmount_{unlockButton_, "unlockAmount"}, idleCash_{displayText_, "idleCash"},
        index_{displayText_, "index"};
    Part<AnimatorElement> celebration_{*this, "celebration"};  // of a new world
    Ref<NotifierElement> notifier_;
    RegistrationGroup onUnlockableRegs_;
};

// The way to a campaign. Until it opens, the player reads which balance it takes.
class CampaignButton : public ScreenButton {
public:
    CampaignButton(HoardkeepState screen, const BalanceUnlock& unlock);
    void updateUnlockLabel();

private:
    void activateButton(bool active);

    const BalanceUnlock& unlock_;
    Part<StateControl<ActiveInactiveState>> state_{*this, ""};
    Part<NotifierElement> notifier_;
    Property<std::string> softCost_{*this, "softCost"};
    Ref<Registration> onUnlockReg_;
};

// All worlds with what they have earned meanwhile, and the way to everything that lies between them.
class WorldMapUIPanel final : public UIPanel<WorldMapUIPanel> {
public:
    WorldMapUIPanel();
    void hidePanel() override;
    void hideSidePanels();
    // The way to the invasion. No button leads there until that opens.
    static void onClickInvasionBtn();

private:
    void updateIslandLock(Awaken awaken);
    void updateCurrentWorld(const std::string& mapID);
    void updateExpeditionState();

    struct TrainingButton : ScreenButton {
        TrainingButton() : ScreenButton(HoardkeepState::UI_TrainingStation) {}
        Part<NotifierElement> notifier{*this, "notifier", NotifyController::TRAINING_STATION};
    };

    Part<ButtonElement> backButton_{*this, "cancel"};
    Part<CurrencyItems> currencies_{*this, "currencies"};
    std::vector<Ref<UIElement>> islandLocks_;  // by tier
    OrderedMap<std::string, Ref<WorldButtonElement>> worldButtons_;
    Part<ButtonElement> prestigeButton_{*this, "prestigeBtn"};
    Part<NotifierElement> prestigeNotifier_{prestigeButton_, "notifier", NotifyController::PRESTIGE};
    Part<ButtonElement> collectButton_{*this, "collectBtn"};
    Part<ScreenButton> spaceshipButton_{*this, "spaceshipBtn", HoardkeepState::UI_Treehouse},
        weaponsButton_{*this, "weaponBtn", HoardkeepState::UI_AccessoriesSelection},
        chestButton_{*this, "chestBtn", HoardkeepState::UI_Chest};
    Part<TrainingButton> trainingStationButton_{*this, "trainingStationBtn"};
    Part<CampaignButton> bountyMissionButton_, expeditionButton_;
    Part<StateControl<ExpeditionUIState>> expeditionState_{expeditionButton_, "expeditionState"};
    Part<DateTimeTimer> expeditionTimer_{expeditionState_, "InProgress"};
    Part<WorldCollectPanel> collectPanel_{*this, "collectPanel"};
    Part<WorldPrestigePanel> prestigePanel_{*this, "prestigePanel"};
    RegistrationGroup regs_;
};

class WorldMapState final : public ScreenState<WorldMapState, WorldMapUIPanel, HoardkeepState::UI_WorldMap> {
public:
    void physicalBackButton() override { goToStateIfCurrentState(HoardkeepState::Battle); }

private:
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
};

}  // namespace Kelmar::inline Hoardkeep
