#pragma once

#include "core/guid.h"
#include "game/flow/ui_panel_game_state.h"
#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

// With what the player comes back from choosing who works where. Empty ids are nobody.
struct BattleStateCharacterSelectedParam final : TorqStage::StateParamOf<BattleStateCharacterSelectedParam> {
    BattleStateCharacterSelectedParam(CharacterType characterType, Guid characterId, int floor = 0)
        : characterType(characterType), characterId(characterId), floor(floor) {}
    CharacterType characterType;
    Guid characterId;
    int floor;  // of a dragon, from 1
};
struct BattleStateEquipAllSelectedParam final : TorqStage::StateParamOf<BattleStateEquipAllSelectedParam> {
    BattleStateEquipAllSelectedParam(Guid bankManagerId, Guid elevatorManagerId, std::vector<Guid> towerItemIds)
        : bankManagerId(bankManagerId), elevatorManagerId(elevatorManagerId), towerItemIds(std::move(towerItemIds)) {}
    Guid bankManagerId, elevatorManagerId;
    std::vector<Guid> towerItemIds;  // dragons, the first one for the lowest floor
};
struct BattleStateUnequipAllSelectedParam final : TorqStage::StateParamOf<BattleStateUnequipAllSelectedParam> {};

// The tower on the screen. Its buttons lead from here to the screens that they belong to.
class BattleState final : public UIPanelGameState<BattleState> {
public:
    void onClickTower(int floor);
    void onClickTowerUpgrade(int floor);
    void onClickFloorDetail(int floor, const std::string& eggSkin);
    void onClickBankManager();
    void onClickBankUpgrade();
    void onClickElevatorManager();
    void onClickElevatorUpgrade();
    void onClickBoosts();

private:
    HoardkeepState gameState() const override { return HoardkeepState::Battle; }
    MenuUIType showMenuUI() const override;
    TorqStage::UI::UIPanelElement* myPanel() const override { return nullptr; }
    bool enableMainCamera() const override { return true; }
    bool allowTutorial() const override { return true; }
    void showPanel(const Ref<StateParam>& param, HoardkeepState prevState) override;
    void physicalBackButton() override;
};

}  // namespace Kelmar::inline Hoardkeep
