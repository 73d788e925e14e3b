/*
 * Takes an egg from its appearance through blows and death back to its pool. The states drive the
 * course by their timers and report to the arena, while dealDamage() only lowers the life and asks
 * for the damage state, which then notices the death. The arena link set by initialize() is used
 * by the dying states unchecked, so it has to last until the egg is recycled.
 */
#include "game/tower/egg_controller.h"

#include "core/random.h"
#include "game/tower/hoardkeep_controller.h"

namespace Kelmar::inline Hoardkeep {

const EggStateID EggStateID::Spawn{0}, EggStateID::Idle{1}, EggStateID::Damage{2}, EggStateID::Die{3},
    EggStateID::FadeOut{4};

void EggController::onCreated() {
    AnimatedComponentStateController::onCreated();
    allRenderers_ = object().getAllInChildren<engine::Graphic>(true);
}

void EggController::initialize(ICombatController& arena, const BigInt& maxHP, const std::string& skin) {
    combatCtrl_ = &arena;
    currentHP_ = currentMaxHP_ = maxHP;
    enableHPBar(false);
    animCtrl()->setSkin(skin);
}

void EggController::clear() {
    currentHP_ = 0;
    enableHPBar(false);
    // Emptied before the machine is cleared, so leaving the spawn state through that does not
    // report a spawned egg.
    combatCtrl_ = {};
    AnimatedComponentStateController::clear();
}

void EggController::dealDamage(const BigIntFloat& damage) {
    if (!isAlive()) return;
    stateMachine()->tryGoToState(EggStateID::Damage);
    // Converted once, so the number shown is exactly what the life loses.
    const BigInt points(damage);
    spawnEggDamage(points);
    scatter("chips");
    HoardkeepController::playSound("event:/Game/EggBlow", object().position());
    currentHP_ -= points;
    enableHPBar(true);
}

// May be called in either state: hiding without a bar does nothing, and showing again just updates
// the bar that is there.
void EggController::enableHPBar(bool enable) {
    if (!enable) {
        if (const auto bar = std::exchange(hpBar_, {})) bar->recycle();
        return;
    }
    if (!hpBar_) {
        hpBar_ = takeEffect<EggHPBarController>("EggHPBar");
        if (!hpBar_) return;
        hpBar_->object().setParent(&object(), false);
        hpBar_->object().setLocalPosition({});
    }
    hpBar_->showHP(currentHP_, currentMaxHP_);
    hpBar_->object().setActive(true);  // not before, or it would still show the life of another egg
}

void EggController::scatter(const std::string& shell) {
    HoardkeepController::show<TowerProjectileController>(shell, hitPoint());
}

void EggController::breakOpen() {
    scatter("burst");
    enableHPBar(false);
    HoardkeepController::playSound("event:/Game/EggBreaks", object().position());
}

void EggController::spawnEggDamage(const BigInt& damage) {
    static Random random("numbers of blows");
    const Vector3 aside{random.between(-numberSpread_, numberSpread_),
                        random.between(-numberSpread_, numberSpread_) / 2, 0};
    // The spread is added after the change to world space, so the egg's own scale does not alter
    // it. It is half as wide vertically as sideways.
    const Vector3 place = object().world() * damageSpawnPoint_ + aside;
    if (const auto number = HoardkeepController::show<EggDamageController>("EggDamage", place))
        number->setDamage(damage);
}

void EggController::setEggSortingOrder(int order) {
    // Each egg gets a band of 100, and its parts keep their order within it: part 7 becomes 307
    // for order 3, and 507 if the order later changes to 5. This holds for parts from 0 to 99 and
    // orders that are not negative.
    for (const auto& each : allRenderers_) each->setSortingOrder(order * 100 + each->sortingOrder() % 100);
}

void EggState::onCreated() {
    AnimatedCharacterState::onCreated();
    eggCtrl = object().get<EggController>();
}

// The base is not called, since it would start the clip at once. The figure stays hidden for a
// random wait, so eggs of one group appear one by one.
void EggSpawnState::_onEnter(const EggStateID*, const Value&) {
    static Random random("eggs");
    wait_ = random.between(0.0f, longestWait_);
    spawned_ = false;
    eggCtrl->animCtrl()->object().setActive(false);
}
void EggSpawnState::_update(float deltaTime) {
    wait_ -= deltaTime;
    if (wait_ > 0) return;
    // The wait runs out twice: first the figure appears, one second later the egg turns idle. With
    // a wait of 0.5 that is at about 0.5 and 1.5 seconds.
    if (std::exchange(spawned_, true)) {
        eggCtrl->stateMachine()->tryGoToState(EggStateID::Idle);
        return;
    }
    eggCtrl->animCtrl()->object().setActive(true);
    playAnimation();
    wait_ = 1;
}
void EggSpawnState::_onExit(const EggStateID&) {
    if (eggCtrl->combatCtrl_) eggCtrl->combatCtrl_->onEggSpawned(*eggCtrl);
}

void EggDamageState::_onEnter(const EggStateID* prevState, const Value& param) {
    EggState::_onEnter(prevState, param);
    yielded_ = open_ = false;
}
void EggDamageState::_update(float) {
    constexpr float yields = 0.08f, opens = yields + 0.3f;  // where the clip has the shell fly apart
    // An egg that survives the blow goes no further here. Only a dead one passes the steps below,
    // each once.
    if (eggCtrl->isAlive()) return;
    const float time = stateTimerFrame();
    if (time >= yields && !std::exchange(yielded_, true)) eggCtrl->playAnim("Die", false);
    if (time >= opens && !std::exchange(open_, true)) eggCtrl->breakOpen();
    if (time >= EggController::ONHIT_DURATION) eggCtrl->stateMachine()->tryGoToState(EggStateID::Die);
}

// No clip is started here, so the "Die" clip begun in the damage state plays on.
void EggDieState::_onEnter(const EggStateID*, const Value&) { eggCtrl->combatCtrl_->eggDieOnEnter(*eggCtrl); }
void EggDieState::_update(float) {
    if (stateTimerFrame() < eggCtrl->dieDuration_) return;
    eggCtrl->combatCtrl_->onEggDie(*eggCtrl);
    eggCtrl->stateMachine()->tryGoToState(EggStateID::FadeOut);
}

void EggFadeOutState::_update(float) {
    if (stateTimerFrame() < eggCtrl->fadeOutDuration_) return;
    // The arena must hear of it before recycle(), as clear() empties the link to it.
    eggCtrl->combatCtrl_->onEggFadeOut(*eggCtrl);
    eggCtrl->recycle();
}

}  // namespace Kelmar::inline Hoardkeep
