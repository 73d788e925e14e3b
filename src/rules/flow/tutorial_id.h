#pragma once

#include <boost/describe.hpp>

namespace Kelmar::inline Hoardkeep {

// How far a new player has been led through the first steps. Saved by name.
enum class TutorialID {
    None,
    A1_IntroMovie,
    A2_StartingLineOne,
    A3_StartingLineTwo,
    T1_UnlockFirstFloor,
    T2_GachaIcon,
    T3_RollFreeGacha,
    T3B_PostRollGachaState,
    T4_GoBackToMainScreen,
    T5_ClickTower,
    T5A_ClickPortrait,
    T5B_BackToTowerSelection,
    T6_AttachTower,
    UpgradeInterval,
    T7A_GoToUpgradePanel,
    T7B_UpgradeTower,
    TotalTutorialNum
};
BOOST_DESCRIBE_ENUM(TutorialID, None, A1_IntroMovie, A2_StartingLineOne, A3_StartingLineTwo, T1_UnlockFirstFloor,
                    T2_GachaIcon, T3_RollFreeGacha, T3B_PostRollGachaState, T4_GoBackToMainScreen, T5_ClickTower,
                    T5A_ClickPortrait, T5B_BackToTowerSelection, T6_AttachTower, UpgradeInterval, T7A_GoToUpgradePanel,
                    T7B_UpgradeTower, TotalTutorialNum)

}  // namespace Kelmar::inline Hoardkeep
