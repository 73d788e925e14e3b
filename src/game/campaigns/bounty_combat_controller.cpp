#include "game/campaigns/bounty_combat_controller.h"

#include "core/random.h"
#include "game/campaigns/bounty_mission_combat_ui_panel.h"

namespace Kelmar::inline Hoardkeep {
namespace {

ProcessWide<engine::Link<BountyCombatController>> instance_;

}  // namespace

void BountyEggUIPanel::showHP(const BigInt& current, const BigInt& max) {
    EggUIPanel::showHP(current, max);
    write("hpbar.currentHp", BigIntHelper::toDisplayString(std::min<BigInt>(max - current, max)));
    write("hpbar.maxHp", BigIntHelper::toDisplayString(max));
}

void BountyEggController::initialize(ICombatController& arena, const BigInt& maxHP) {
    constexpr int overAllDragons = 10;
    EggController::initialize(arena, maxHP, "1");
    enableHPBar(true);
    setEggSortingOrder(overAllDragons);
}

void BountyEggController::clear() {
    EggController::clear();
    for (const char* shell : {"chips", "burst"}) object().find(shell)->setActive(false);  // or it flies again with him
}

void BountyEggController::onCreated() {
    EggController::onCreated();
    object().get<TorqStage::UI::TorqScope>()->setProperty(panel_.map());
}

void BountyEggController::enableHPBar(bool enable) {
    panel_.setHPBar(enable);
    panel_.showHP(currentHP(), currentMaxHP());
}

void BountyEggController::scatter(const std::string& shell) {
    const auto bits = object().find(shell);
    bits->setActive(false);  // particles start anew with their object
    bits->setActive(true);
}

const engine::Link<BountyCombatController>& BountyCombatController::instance() { return *instance_; }

void BountyCombatController::onCreated() {
    *instance_ = this;
    bountyMapPanel_->setProperty(map_.map());
    object().setActive(false);  // until a fight is set up
}

void BountyCombatController::setupCombat(Difficulty difficulty,
                                         const std::vector<Ref<const DragonItem>>& selectedDragons) {
    difficulty_ = difficulty;
    currentMissionInfo_ = BountyMissionController::instance()->bountyMissionRecordMap->at(difficulty)->missionInfo();
    background_.setSpriteName(currentMissionInfo_.mapSprite());
    beside_.setSpriteName(currentMissionInfo_.mapSprite() + "_side");
    object().setActive(true);
    paused_ = true;
    gameOver_ = false;
    for (std::size_t i = 0; i < dragonSpawnPoints_.size(); ++i) {
        const bool taken = i < selectedDragons.size();
        dragonShadows_[i]->setActive(taken);
        if (taken) spawnDragon(selectedDragons[i], dragonSpawnPoints_[i]);
    }
}

void BountyCombatController::spawnDragon(const Ref<const DragonItem>& dragon,
                                         const engine::Link<engine::SceneObject>& position) {
    const auto made = DragonControllerPool::instance()->getControllerInstance(dragon->id);
    dragons_.push_back(made);
    made->object().setParent(position, false);
    made->object().setLocalPosition({});
    made->object().setActive(true);
    made->initialize(*this, dragon);
}

void BountyCombatController::startBattle() {
    paused_ = false;
    spawn();
}

void BountyCombatController::spawn() {
    static Random random("outlaws");
    const auto& place = currentMissionInfo_.enemyType == EnemyType::boss
                            ? bossSpawnPoint_
                            : eggSpawnPoints_[static_cast<std::size_t>(random.below(std::ssize(eggSpawnPoints_)))];
    enemy_ = BountyEggControllerPool::instance()->getControllerInstance(currentMissionInfo_.templateName);
    enemy_->object().setParent(place, false);
    enemy_->object().setLocalPosition({});
    enemy_->object().setActive(true);
    enemy_->initialize(*this, static_cast<BigInt>(BountyMissionController::getEggHP(currentMissionInfo_)));
}

void BountyCombatController::onEggSpawned(EggController& egg) {
    target_ = &egg;
    run(joinIn());
}

// One dragon after the other, so that every blow is seen.
engine::Routine BountyCombatController::joinIn() {
    const float pause = dragons_.front()->duration() / static_cast<float>(dragons_.size());
    for (const auto& dragon : dragons_) dragon->stateMachine()->pause();
    for (std::size_t i = 0; i < dragons_.size(); ++i) {
        dragons_[i]->stateMachine()->unpause();
        co_yield engine::Wait::seconds(pause);
    }
}

void BountyCombatController::eggDieOnEnter(EggController&) { BountyMissionCombatUIPanel::instance()->pauseTimer(); }

void BountyCombatController::decide(bool win) {
    gameOver_ = paused_ = true;
    BountyMissionController::instance()->completeBountyMission(difficulty_, win);
}

void BountyCombatController::handleWin() {
    if (gameOver_) return;
    BountyMissionCombatUIPanel::instance()->startVictoryAnimation();
    decide(true);
}

void BountyCombatController::handleGameOver() {
    if (gameOver_ || wonTheGame()) return;
    BountyMissionCombatUIPanel::instance()->startLoseAnimation();
    decide(false);
}

void BountyCombatController::cleanUp() {
    if (!gameOver_ && wonTheGame()) decide(true);
    gameOver_ = paused_ = true;
    for (const auto& dragon : std::exchange(dragons_, {})) dragon->recycle();
    if (const auto enemy = std::exchange(enemy_, {})) enemy->recycle();
    target_ = {};
    object().setActive(false);
}

}  // namespace Kelmar::inline Hoardkeep
