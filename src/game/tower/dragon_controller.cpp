/*
 * Runs a dragon's attacks as a loop of two states and keeps its damage and skill in step with the
 * player's item. The idle state asks for an attack in each frame, and the attack state then calls
 * back into the controller, first for the projectile and later for the blow. The controller takes
 * its target from the arena and hands its skill's modifier to it, so initialize() must have set
 * the arena and the dragon's info before an attack can run.
 */
#include "game/tower/dragon_controller.h"

#include <cmath>
#include <numbers>

#include "core/random.h"
#include "game/tower/hoardkeep_controller.h"
#include "observable/monitors.h"
#include "rules/items/gallery_controller.h"
#include "rules/items/inventory_controller.h"
#include "rules/tower/adjusted_level_info.h"

namespace Kelmar::inline Hoardkeep {

const DragonStateID DragonStateID::Idle{0}, DragonStateID::Attack{1};

// The effects are pooled under the dragon's index and the index with "_hit". showProjectile() and
// normalAttack() build the same keys, so a change here has to be made there too.
Ref<FutureWithProgress<bool>> loadDragon(const DragonInfo& info, int count) {
    const std::string index = std::to_string(info.dragonIndex);
    const std::vector<Ref<FutureWithProgress<bool>>> all{
        loadPool<DragonController>(info.id, info.modelPath, count),
        loadEffect<TowerProjectileController>(index, info.projectilePath, count),
        loadEffect<TowerProjectileController>(index + "_hit", info.projectilePath + "_hit", count)};
    return FutureWithProgress<>::sequence(all)->map([](const std::vector<bool>&) { return true; });
}

void DragonController::onCreated() {
    AnimatedComponentStateController::onCreated();
    // Registered once for the life of the object and kept apart from registrations_, so clear()
    // does not end it. Without it the figure would stay at the end of the clip that cheer() plays,
    // as that clip does not loop.
    cheered_ = animCtrl()->completed.register_([this](const engine::Figure::Track& track) {
        if (track.name == "Happy") playAnim("Idle", true);
    });
}

void DragonController::initialize(ICombatController& arena, const Ref<const DragonItem>& dragon) {
    combatCtrl_ = &arena;
    info_ = dragon->dragonInfo();
    const Guid id = dragon->itemID;
    const auto& dragons = InventoryController::instance()->dragonMap;
    // These notices bring no item, so the dragon is looked up by its id. If the player no longer
    // has it, the last damage stays.
    const auto refresh = [this, id, dragons] {
        if (const auto* item = dragons->tryGetValue(id)) damage_ = (*item)->getTotalDamage();
    };
    damage_ = dragon->getTotalDamage();
    registrations_ += Observable::monitorNewValue(*dragons, id, [this](const Ref<const DragonItem>& item) {
        damage_ = item->getTotalDamage();
        updateCharacter(item);
    });
    registrations_ += AdjustedDragonLevelInfo::onRecalculateInfo().register_(refresh);
    registrations_ += Observable::monitor(*GalleryController::instance()->talentValueDict->at(info_->dragonIndex),
                                          DragonTalentType::DamageMultiplier, refresh);
    // Needs combatCtrl_ and info_, which are set above. A skill that is already running takes
    // effect here.
    updateCharacter(dragon);
    static Random random("dragons");
    // Shifts the figure by a random 0 to 3, so that dragons set up together do not move in step.
    animCtrl()->shift(random.between(0.0f, 3.0f));
}

void DragonController::clear() {
    // Must come before combatCtrl_ is emptied: a late change of the item would reach
    // updateCharacter(), which uses the arena unchecked.
    registrations_.unregister();
    AnimatedComponentStateController::clear();
    combatCtrl_ = {};
    projectile_ = {};
    modifier_ = {};
    isSkillActive_ = false;
}

void DragonController::updateCharacter(const Ref<const DragonItem>& dragon) {
    const bool active = combatCtrl_->canUseSkill() && dragon->skillState == SkillState::activated;
    // The item also changes for other reasons, such as its level. Only a switch of the skill goes
    // on to the arena.
    if (active == isSkillActive_) return;
    setSkillActive(active);
}

void DragonController::setSkillActive(bool active) {
    isSkillActive_ = active;
    // Starting from the defaults drops what the skill had changed, so switching off needs no
    // undoing for each type.
    modifier_ = {};
    if (active) {
        const float value = info_->skillValue1;
        switch (info_->skillType) {
            using enum DragonSkillType;
            case increaseDamage:
                modifier_.attackDamageMultiplier = value;
                break;
            case reduceUpgradeCost:
            case reduceEggUpgradeCost:
                modifier_.upgradeCostMultiplier = value;
                break;
            case increaseAttackSpeed:
                modifier_.attackSpeedMultiplier = value;
                break;
            case increaseEggDrop:
                modifier_.eggDropMultiplier = value;
                break;
            case increaseEggCount:
                modifier_.maxEggCountInc = static_cast<int>(value);
                break;
            case instantGainMoney:
                modifier_.instantCash = true;
                break;
            case reduceRespawnTime:
                modifier_.eggRespawnTimeMultiplier = value;
                break;
            case dealDamage:
            case multipleHit:
            case instantKill:
                break;  // they act in each attack
        }
    }
    // Sent on switching off as well, when the defaults put the arena back to normal.
    combatCtrl_->setModifier(modifier_);
}

// Gives none without an arena, without a front egg or while that egg cannot be hit, so callers
// need just one check.
engine::Link<EggController> DragonController::getTarget() const {
    const auto egg = combatCtrl_ ? combatCtrl_->getFrontEgg() : nullptr;
    return egg && egg->canBeHit() ? egg : nullptr;
}

void DragonController::showProjectile(EggController& target) {
    const Vector3 from = projectileSpawnPoint_->position(), way = target.hitPoint() - from;
    projectile_ = HoardkeepController::show<TowerProjectileController>(std::to_string(info_->dragonIndex), from);
    // The angle is in degrees around z: a way of (1, 1) gives 45, a way straight up gives 90.
    if (projectile_ && combatCtrl_->canChangeProjectileDirection())
        projectile_->object().setLocalAngles({0, 0, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>});
}

void DragonController::attack(const engine::Link<EggController>& target) {
    // The flying projectile is taken back at the moment of the blow, and normalAttack() shows the
    // hit effect in its place.
    if (const auto projectile = std::exchange(projectile_, {})) projectile->recycle();
    isSkillActive_ ? skillAttack(target) : normalAttack(target);
}

void DragonController::skillAttack(const engine::Link<EggController>& target) {
    static Random random("dragon skills");
    using enum DragonSkillType;
    const DragonSkillType skill = info_->skillType;
    const bool acts = skill == dealDamage || skill == multipleHit || skill == instantKill;
    // skillValue1 is the chance from 0 to 1: at 0.25 about one attack in four uses the skill, the
    // others are normal. Skills that work through the modifier always attack normally, with the
    // modifier applied there.
    if (!acts || random.fraction() > info_->skillValue1) return normalAttack(target);
    if (skill == dealDamage)
        combatCtrl_->attackMultipleEgg(damage_ * info_->skillValue2, static_cast<int>(info_->skillValue3));
    else if (skill == instantKill)
        combatCtrl_->instantKillMultipleEgg(static_cast<int>(info_->skillValue2));
    else
        run(hits(target, info_->skillValue2));
}

engine::Routine DragonController::hits(engine::Link<EggController> target, float count) {
    // A fractional count is rounded up: 2.5 gives three blows, for i = 0, 1 and 2, with 0.2
    // seconds between them.
    for (int i = 0; static_cast<float>(i) < count; ++i) {
        normalAttack(target);
        co_yield engine::Wait::seconds(0.2f);
    }
}

void DragonController::normalAttack(const engine::Link<EggController>& target) {
    // Checked for each blow, because an egg may fall to an earlier blow of hits() while the
    // routine still has some left.
    if (!target || !target->canBeHit()) return;
    target->dealDamage(damage_ * modifier_.attackDamageMultiplier);
    HoardkeepController::show<TowerProjectileController>(std::to_string(info_->dragonIndex) + "_hit",
                                                         target->hitPoint());
}

void TowerState::onCreated() {
    AnimatedCharacterState::onCreated();
    dragonCtrl = object().get<DragonController>();
}

void TowerIdleState::_onEnter(const DragonStateID* prevState, const Value& param) {
    dragonCtrl->setTimeScale(1);
    TowerState::_onEnter(prevState, param);
}
void TowerIdleState::_update(float) { dragonCtrl->stateMachine()->tryGoToState(DragonStateID::Attack); }

// The time runs from the start of the last attack, not its end. As an attack fills the whole
// duration, the next can follow almost at once when an egg is there.
bool TowerAttackState::_isReady(const Value&) {
    return dragonCtrl->getTarget() && timeSinceLastEnter() > dragonCtrl->duration();
}
void TowerAttackState::_onEnter(const DragonStateID* prevState, const Value& param) {
    // Kept for the whole attack, so a skill that changes the speed meanwhile counts from the next
    // one. With an attack speed of 2 it is 0.5 seconds, and a clip of 1 second runs at double
    // speed.
    duration_ = dragonCtrl->duration();
    dragonCtrl->setTimeScale(dragonCtrl->info_->attackAnimLength / duration_);
    TowerState::_onEnter(prevState, param);
    shownProjectile_ = shownDamage_ = false;
    target_ = dragonCtrl->getTarget();
}
void TowerAttackState::_update(float) {
    const float part = stateTimerFrame() / duration_;
    const bool alive = target_ && target_->canBeHit();
    // The flag is set only once the egg is alive and the time has come, since && stops before the
    // exchange otherwise. At 0.5 seconds an attack shows its projectile after 0.175 and strikes
    // after 0.26. After a long frame both happen in this order in one update.
    if (alive && part >= delayForProjectile_ && !std::exchange(shownProjectile_, true))
        dragonCtrl->showProjectile(*target_);
    if (alive && part >= delayForDamage_ && !std::exchange(shownDamage_, true)) dragonCtrl->attack(target_);
    // If the egg is lost before the projectile shows, the attack breaks off. Later it plays to its
    // end, without a blow.
    if ((!alive && !shownProjectile_) || part >= 1) dragonCtrl->stateMachine()->tryGoToState(DragonStateID::Idle);
}

}  // namespace Kelmar::inline Hoardkeep
