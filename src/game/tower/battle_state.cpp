#include "game/tower/battle_state.h"

namespace Kelmar::inline Hoardkeep {

MenuUIType BattleState::showMenuUI() const {
    if (!Service<IShellService>::get().tutorialActive()) return MenuUIType::All;
    return static_cast<MenuUIType>(static_cast<int>(MenuUIType::TopBar) | static_cast<int>(MenuUIType::LeftBar));
}

void BattleState::onClickTower(int) { goToState(HoardkeepState::UI_Inventory); }
void BattleState::onClickTowerUpgrade(int) { goToState(HoardkeepState::UI_Upgrade); }
void BattleState::onClickFloorDetail(int, const std::string&) { goToState(HoardkeepState::UI_FarmDetail); }
void BattleState::onClickBankManager() { goToState(HoardkeepState::UI_Inventory); }
void BattleState::onClickBankUpgrade() { goToState(HoardkeepState::UI_Upgrade); }
void BattleState::onClickElevatorManager() { goToState(HoardkeepState::UI_Inventory); }
void BattleState::onClickElevatorUpgrade() { goToState(HoardkeepState::UI_Upgrade); }
void BattleState::onClickBoosts() { goToState(HoardkeepState::UI_BoostSoulInventory); }

}  // namespace Kelmar::inline Hoardkeep
