/*
 * Lists the states of the game in an order that carries meaning: code compares them by size, so
 * moving one can change what it counts as.
 */
#pragma once

#include <boost/describe.hpp>

namespace Kelmar::inline Hoardkeep {

// Where the game is. The boot comes first, then the ways in and out of the tower; from `Battle` on the game runs.
enum class HoardkeepState {
    // The lowest value, which `DevStateMachine` reports while it has no current state, so that
    // comparisons treat this as before the boot.
    None,
    Bootstrapping,
    InfoLoad,
    AssetBundleLoad,
    UILoad,
    AudioBankLoad,
    Initialization,
    TutorialCheck,
    ResetUser,
    BattleInitialization,
    // `GameRun::playing` counts from here on: this state and `UI_PowerSaving` qualify although
    // they stand before `Battle`, while `BattleInitialization` does not.
    UI_IdleCashGain,
    UI_PowerSaving,
    Battle,
    BattleCleanUp,
    BountyCombatInitialization,
    BountyCombat,
    UI_Inventory,
    UI_Upgrade,
    UI_Gacha,
    UI_BoostSoulInventory,
    UI_Shop,
    UI_DailyReward,
    UI_WorldMap,
    UI_Options,
    UI_Referral,
    UI_Overview,
    UI_SubOverview,
    UI_AccessoriesSelection,
    UI_Treehouse,
    UI_Chest,
    UI_Expedition,
    UI_BountyMission,
    UI_Invasion,
    UI_Achievement,
    UI_MainMission,
    UI_TrainingStation,
    UI_FarmDetail
};
// Repeats the names for reflection; a new state has to be added here too, or it stays unknown
// there.
BOOST_DESCRIBE_ENUM(HoardkeepState, None, Bootstrapping, InfoLoad, AssetBundleLoad, UILoad, AudioBankLoad,
                    Initialization, TutorialCheck, ResetUser, BattleInitialization, UI_IdleCashGain, UI_PowerSaving,
                    Battle, BattleCleanUp, BountyCombatInitialization, BountyCombat, UI_Inventory, UI_Upgrade, UI_Gacha,
                    UI_BoostSoulInventory, UI_Shop, UI_DailyReward, UI_WorldMap, UI_Options, UI_Referral, UI_Overview,
                    UI_SubOverview, UI_AccessoriesSelection, UI_Treehouse, UI_Chest, UI_Expedition, UI_BountyMission,
                    UI_Invasion, UI_Achievement, UI_MainMission, UI_TrainingStation, UI_FarmDetail)

}  // namespace Kelmar::inline Hoardkeep
