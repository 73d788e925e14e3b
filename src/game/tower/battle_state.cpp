#include "game/tower/battle_state.h"

namespace Kelmar::inline Hoardkeep {

MenuUIType BattleState::showMenuUI() const {
    if (!Service<IShellService>::get().tutorialActive()) return MenuUIType::All;
    return static_cast<MenuUIType>(static_cast<int>(MenuUIType::TopBar) | static_cast<int>(MenuUIType::LeftBar));
}

void BattleState::onClickTower(int) { goToState(HoardkeepState::UI_Inventory); }
void BattleState::onClickTowerUpgrade(int) { goToState(HoardkeepState::UI_Upgrade); }
void BattleState::onClickFloorDetail(int, const std::string&) { goToState(HoardkeepState::UI_FarmDetail); }

}  // namespace Kelmar::inline Hoardkeep
