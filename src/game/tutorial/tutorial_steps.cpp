/*
 * Plays the tutorial as a chain of small states, which mostly hand the base class a step, a
 * screen, a hint, a goal event and the progress to save. Where an event is not enough, a step
 * overrides `begin`, the screen handler or `onReachGoal` and chooses its successor itself. The
 * steps keep no fields of their own: they judge anew from the profile, the dragons and the current
 * screen, so a step may be entered more than once. Monitors and delays end with the step that set
 * them up.
 */
#include "game/features.h"
#include "game/items/inventory_ui_panel.h"
#include "game/menu/upgrade_ui_panel.h"
#include "game/tutorial/tutorial_controller.h"
#include "observable/monitors.h"
#include "rules/flow/hoardkeep_event_manager.h"
#include "rules/flow/tower_service.h"
#include "rules/items/inventory_controller.h"
#include "rules/money/user_profile_controller.h"
#include "rules/tower/tower_level_info.h"

// The first steps, in their order. Each says where it plays, what it shows, what it waits for, and which progress is
// saved then: a player who comes back goes on after the last one that was saved.
namespace Kelmar::inline Hoardkeep {
namespace {

using enum TutorialID;
using Screen = HoardkeepState;
using Hint = TutorialUIState;
using Event = HoardkeepTutorialEventID;

UserProfileController& profile() { return *UserProfileController::instance(); }
TutorialUIPanel& guide() { return *TutorialUIPanel::instance(); }

// One unlocked floor of the current map whose `characterID` is a key of `dragonMap` is enough; no
// floors give false. The map needs an entry in `unlockedFloorRecordByWorldMap`.
bool dragonAtWork() {
    const auto& floors = *profile().unlockedFloorRecordByWorldMap->at(profile().mapID());
    return std::any_of(floors.begin(), floors.end(), [](const Ref<const FloorRecord>& floor) {
        return InventoryController::instance()->dragonMap->containsKey(floor->characterID);
    });
}
// Level 1 is not enough: levels 1, 1 and 2 give true, while 1 and 1, or no dragons at all, give
// false.
bool dragonHasLearnt() {
    for (const auto& [id, dragon] : *InventoryController::instance()->dragonMap)
        if (dragon->level > 1) return true;
    return false;
}

}  // namespace

class StartUpState final : public TutorialState {
public:
    StartUpState() : TutorialState(TutorialID::None, Screen::Battle, Hint::None) {}

private:
    // Replaces the whole entry of the base class, so the screen and hint given above are not put
    // on show. `startTutorialState` is read at this moment and has to be set before.
    void _onEnter(const TutorialStateID*, const Value&) override {
        goToTutorialState(TutorialController::instance()->startTutorialState());
    }
    BOOST_DESCRIBE_CLASS(StartUpState, (TutorialState), (), (), ())
};

class A1IntroMovie final : public TutorialState {
public:
    A1IntroMovie() : TutorialState(A1_IntroMovie, Screen::Battle, Hint::A1_IntroMovie, Event::onTutorshipArrived) {}

private:
    // Neither this step nor the two dialogs save progress, so a player who quits among them sees
    // the arrival again. The camera stays off through all three, until `T1UnlockFirstFloor`
    // switches it on.
    void begin() override {
        Service<ITowerService>::get().setMainCamera(false);
        guide().setTutorShipIncomingState();
    }
    BOOST_DESCRIBE_CLASS(A1IntroMovie, (TutorialState), (), (), ())
};

class A2StartingLineOne final : public TutorialState {
public:
    A2StartingLineOne()
        : TutorialState(A2_StartingLineOne, Screen::Battle, Hint::A1_IntroMovie, Event::onDialogOneClicked) {}

private:
    // Has to come before the second dialog, because only this call makes the guide and his box
    // visible. The hint remains that of the arrival.
    void begin() override { guide().showFirstDialog(); }
    BOOST_DESCRIBE_CLASS(A2StartingLineOne, (TutorialState), (), (), ())
};

class A3StartingLineTwo final : public TutorialState {
public:
    A3StartingLineTwo()
        : TutorialState(A3_StartingLineTwo, Screen::Battle, Hint::A1_IntroMovie, Event::onDialogTwoClicked) {}

private:
    void begin() override { guide().showSecondDialog(); }
    BOOST_DESCRIBE_CLASS(A3StartingLineTwo, (TutorialState), (), (), ())
};

// The tower appears.
class T1UnlockFirstFloor final : public TutorialState {
public:
    T1UnlockFirstFloor()
        : TutorialState(T1_UnlockFirstFloor, Screen::Battle, Hint::T1_UnlockFirstFloor, Event::onFloorUnlocked,
                        T1_UnlockFirstFloor) {}

private:
    void begin() override {
        Service<ITowerService>::get().setMainCamera(true);
        Service<IShellService>::get().showMenu(MenuUIType::TopBar | MenuUIType::LeftBar);
    }
    BOOST_DESCRIBE_CLASS(T1UnlockFirstFloor, (TutorialState), (), (), ())
};

// Begins when the new floor has been admired. Any way into the hall of eggs will do.
class T2GachaIcon final : public TutorialState {
public:
    // Without a goal event the step ends in the screen handler below, which calls `onReachGoal`
    // itself.
    T2GachaIcon() : TutorialState(T2_GachaIcon, Screen::Battle, Hint::None, "", T2_GachaIcon) {}

private:
    void begin() override {
        // No hint is on show until then. A player who finds the eggs within 1.8 seconds has left
        // the step, and the delayed hint is dropped.
        later(1.8f, [this] { showHint(Hint::T2_GachaIcon); });
    }
    void onMainStateMachineChangedStateFromTo(HoardkeepState from, HoardkeepState to) override {
        if (to == Screen::UI_Gacha) return onReachGoal();
        TutorialState::onMainStateMachineChangedStateFromTo(from, to);
    }
    BOOST_DESCRIBE_CLASS(T2GachaIcon, (TutorialState), (), (), ())
};

// The first egg costs a ticket that everybody has. Its dragon is the player's at once, so the next step counts too.
class T3RollFreeGacha final : public TutorialState {
public:
    // Saves one step ahead: whoever quits between the roll and its result goes on with
    // `T4_GoBackToMainScreen` instead of rolling a second time.
    T3RollFreeGacha()
        : TutorialState(T3_RollFreeGacha, Screen::UI_Gacha, Hint::T3_RollFreeGacha, Event::onRollGachaTicketSelected,
                        T3B_PostRollGachaState) {}

private:
    void begin() override {
        // Tops up to one and no further: a balance of 0 becomes 1, a balance of 3 stays, and
        // entering the step again adds nothing while a ticket is left.
        if (profile().currencyMap->at(CurrencyType::GachaTicket) < 1) profile().addMoney(CurrencyType::GachaTicket, 1);
    }
    BOOST_DESCRIBE_CLASS(T3RollFreeGacha, (TutorialState), (), (), ())
};

class T3BPostRollGacha final : public TutorialState {
public:
    T3BPostRollGacha()
        : TutorialState(T3B_PostRollGachaState, Screen::UI_Gacha, Hint::None, Event::onGachaResultSelected,
                        T3B_PostRollGachaState) {}
    BOOST_DESCRIBE_CLASS(T3BPostRollGacha, (TutorialState), (), (), ())
};

class T4GoBackToMainScreen final : public TutorialState {
public:
    T4GoBackToMainScreen()
        : TutorialState(T4_GoBackToMainScreen, Screen::UI_Gacha, Hint::T4_GoBackToMainScreen,
                        Event::onGachaToBattleMapResumed, T4_GoBackToMainScreen) {}
    BOOST_DESCRIBE_CLASS(T4GoBackToMainScreen, (TutorialState), (), (), ())
};

// Here the way to work begins, unless a dragon is there already.
class T5ClickTower final : public TutorialState {
public:
    T5ClickTower() : TutorialState(T5_ClickTower, Screen::Battle, Hint::T5_ClickTower, Event::onTowerSelected) {}

private:
    // The inventory steps save nothing themselves and lead back here. If a dragon has a floor by
    // now, `T6_AttachTower` is saved for all of them and the wait for money begins; if not, the
    // player starts again at the nest. Whoever quits before that resumes here, after
    // `T4_GoBackToMainScreen`.
    void begin() override {
        if (!dragonAtWork()) return;
        flagWatchedTutorial(T6_AttachTower);
        goToTutorialState(UpgradeInterval);
    }
    BOOST_DESCRIBE_CLASS(T5ClickTower, (TutorialState), (), (), ())
};

// A step in the inventory, which the empty nest has opened. Whoever leaves it is back at the nest's step.
class InventoryTutorialState : public TutorialState {
protected:
    InventoryTutorialState(TutorialID step, TutorialUIState hint, const char* goal = "")
        : TutorialState(step, Screen::UI_Inventory, hint, goal) {}

private:
    // Does nothing, so that entering one of these steps does not open the inventory by itself;
    // that is left to the nest.
    void goToMainState() override {}
    bool isShown() const override {
        return TutorialState::isShown() && InventoryUIPanel::instance()->getCurrentState() == CharacterType::Dragon;
    }
    void onMainStateMachineChangedStateFromTo(HoardkeepState from, HoardkeepState to) override {
        if (to == Screen::Battle) return goToTutorialState(T5_ClickTower);
        TutorialState::onMainStateMachineChangedStateFromTo(from, to);
    }
    BOOST_DESCRIBE_CLASS(InventoryTutorialState, (TutorialState), (), (), ())
};

class T5AClickPortrait final : public InventoryTutorialState {
public:
    T5AClickPortrait()
        : InventoryTutorialState(T5A_ClickPortrait, Hint::T5A_ClickPortrait, Event::onPortraitSelected) {}
    BOOST_DESCRIBE_CLASS(T5AClickPortrait, (InventoryTutorialState), (), (), ())
};

// The dragon says hello before the guide talks again.
class T5BBackToTowerSelection final : public InventoryTutorialState {
public:
    // Waits for the same event as the step before, so it takes a second `onPortraitSelected` to
    // get past both.
    T5BBackToTowerSelection()
        : InventoryTutorialState(T5B_BackToTowerSelection, Hint::None, Event::onPortraitSelected) {}

private:
    void begin() override {
        later(2, [this] { showHint(Hint::T5B_BackToTowerSelection); });
    }
    BOOST_DESCRIBE_CLASS(T5BBackToTowerSelection, (InventoryTutorialState), (), (), ())
};

// Done when the player comes back to a nest with a dragon in it.
class T6AttachTower final : public InventoryTutorialState {
public:
    // Has neither a goal event nor progress to save: the inherited handler ends it on the battle
    // screen, and `T5ClickTower::begin` judges the result.
    T6AttachTower() : InventoryTutorialState(T6_AttachTower, Hint::T6_AttachTower) {}
    BOOST_DESCRIBE_CLASS(T6AttachTower, (InventoryTutorialState), (), (), ())
};

// Follows the first money on its way, until there is enough for a level.
class UpgradeIntervalState final : public TutorialState {
public:
    UpgradeIntervalState() : TutorialState(UpgradeInterval, Screen::Battle, Hint::UpgradeInterval_Floor) {}

private:
    // Sets up three monitors side by side. The balance decides when the step ends; the other two
    // only move the hint along the money's way, from floor to elevator to transporter and never
    // backwards.
    void begin() override {
        // Index 1 is the second entry of the list. The monitor below captures the number as a
        // copy, although `price` is a reference, and so does not depend on the table.
        const BigInt& price =
            DragonLevelInfoManager::instance()->get({Awaken::Awaken0, Rarity::rarity1})->list.at(1).softCurrencyCost;
        const std::string& mapID = profile().mapID();
        registrations += Observable::monitorNewValue(*profile().currencyMap, CurrencyType::Soft0,
                                                     [this, price](const BigInt& balance) {
                                                         // With a price of 50, a balance of 49 does nothing
                                                         // and 50 is enough. If `onReachGoal` stays in this
                                                         // step, the next new balance tries again.
                                                         if (balance >= price) onReachGoal();
                                                     });
        registrations += Observable::monitorNewValue(
            *profile().floorRecordMap, {mapID, 1}, [this](const Ref<const FloorRecord>& floor) {
                // Only the first hint gives way here; with a later one on show, more money on
                // floor 1 changes nothing.
                if (floor->currentMoney > 0 && shownHint() == Hint::UpgradeInterval_Floor)
                    showHint(Hint::UpgradeInterval_Elevator);
            });
        registrations += Observable::monitorNewValue(
            *profile().elevatorRecordMap, mapID, [this](const Ref<const ElevatorRecord>& elevator) {
                if (elevator->warehouseCurrentMoney > 0 && shownHint() != Hint::UpgradeInterval_Transporter)
                    showHint(Hint::UpgradeInterval_Transporter);
            });
    }
    // Somebody may be about to buy a level already, or have one.
    void onReachGoal() override {
        if (dragonHasLearnt()) return goToTutorialState(TotalTutorialNum);
        const auto& flow = DevStateMachine::instance();
        if (flow->currentState() == Screen::Battle) return goToTutorialState(T7A_GoToUpgradePanel);
        // On any other screen the player is not disturbed: the step and its monitors stay, and the
        // next new balance asks again.
        if (flow->currentState() != Screen::UI_Upgrade) return;
        if (UpgradeUIPanel::instance()->getCurrentState() == CharacterType::Dragon)
            return goToTutorialState(T7B_UpgradeTower);
        // The upgrade panel shows something other than a dragon, so the way to it is taught from
        // the battle screen.
        flow->goToState(Screen::Battle);
        goToTutorialState(T7A_GoToUpgradePanel);
    }

    BOOST_DESCRIBE_CLASS(UpgradeIntervalState, (TutorialState), (), (), ())
};

// The levels on show have to be a dragon's, not the bank's or the elevator's.
class T7AGoToUpgradePanel final : public TutorialState {
public:
    T7AGoToUpgradePanel()
        : TutorialState(T7A_GoToUpgradePanel, Screen::Battle, Hint::T7A_GoToUpgradePanel, Event::onUpgradeAvailable) {}
    BOOST_DESCRIBE_CLASS(T7AGoToUpgradePanel, (TutorialState), (), (), ())
};

// The first new level is celebrated before the guide talks again.
class T7BUpgradeTower final : public TutorialState {
public:
    T7BUpgradeTower()
        : TutorialState(T7B_UpgradeTower, Screen::UI_Upgrade, Hint::T7B_UpgradeTower, Event::onTowerUpgradeClicked) {}

private:
    bool isShown() const override {
        return TutorialState::isShown() && UpgradeUIPanel::instance()->getCurrentState() == CharacterType::Dragon;
    }
    // Replaces the base version, so the progress is saved by hand, and before the pause: quitting
    // within the 1.5 seconds does not bring the lesson back.
    void onReachGoal() override {
        flagWatchedTutorial(T7B_UpgradeTower);
        showHint(Hint::None);
        // Dropped if the player returns to the battle screen first; the handler below then goes on
        // at once.
        later(1.5f, [] { goToTutorialState(TotalTutorialNum); });
    }
    void onMainStateMachineChangedStateFromTo(HoardkeepState from, HoardkeepState to) override {
        if (to == Screen::Battle) return goToTutorialState(dragonHasLearnt() ? TotalTutorialNum : T7A_GoToUpgradePanel);
        TutorialState::onMainStateMachineChangedStateFromTo(from, to);
    }
    BOOST_DESCRIBE_CLASS(T7BUpgradeTower, (TutorialState), (), (), ())
};

// Nothing is left to learn, whether or not the player waits for the button that ends it.
class CleanUpState final : public TutorialState {
public:
    CleanUpState() : TutorialState(TotalTutorialNum, Screen::Battle, Hint::End) {}

private:
    // Saved on entry and not by the end button, so quitting before it is clicked loses nothing.
    void begin() override { flagWatchedTutorial(TotalTutorialNum); }
    BOOST_DESCRIBE_CLASS(CleanUpState, (TutorialState), (), (), ())
};

void addTutorialSteps(Features& game) {
    game.components<StartUpState, A1IntroMovie, A2StartingLineOne, A3StartingLineTwo, T1UnlockFirstFloor, T2GachaIcon,
                    T3RollFreeGacha, T3BPostRollGacha, T4GoBackToMainScreen, T5ClickTower, T5AClickPortrait,
                    T5BBackToTowerSelection, T6AttachTower, UpgradeIntervalState, T7AGoToUpgradePanel, T7BUpgradeTower,
                    CleanUpState>();
}

}  // namespace Kelmar::inline Hoardkeep
