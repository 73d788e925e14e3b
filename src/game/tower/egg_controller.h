#pragma once

#include "engine/graphic.h"
#include "game/tower/combat_controller.h"
#include "game/tower/component_state_controller.h"
#include "game/tower/tower_effects.h"

namespace Kelmar::inline Hoardkeep {

class EggController;
class EggState;

class EggStateID final : public TorqStage::StateID {
public:
    using StateID::StateID;
    static const EggStateID Spawn, Idle, Damage, Die, FadeOut;
};

class EggStateMachine final : public TorqStage::ComponentStateMachine<EggStateID, EggState> {
    BOOST_DESCRIBE_CLASS(EggStateMachine, (engine::Component), (), (), ())
};

// What a dragon breaks. It rolls into view, waits, takes blows, dies, fades out and goes back to its pool, and tells
// its arena of each step. An egg without hit points feels nothing any more. A full tower has a hundred eggs, most of
// them waiting: what shows only on an egg that takes blows, it borrows.
class EggController : public AnimatedComponentStateController<EggStateMachine> {
public:
    static constexpr float ONHIT_DURATION = 0.5f;  // of a blow, also of the last one

    void initialize(ICombatController& arena, const BigInt& maxHP, const std::string& skin);
    void clear() override;

    bool isAlive() const { return currentHP_ > 0; }
    bool canBeHit() const { return isAlive() && !combatCtrl_->isPaused(); }
    Vector3 hitPoint() const { return object().world() * hitPoint_; }  // where blows land
    const BigInt& currentHP() const { return currentHP_; }
    const BigInt& currentMaxHP() const { return currentMaxHP_; }
    void dealDamage(const BigIntFloat& damage);
    void instantKill() { dealDamage(currentHP_); }

    // Shows what is left of its life, or hides it.
    virtual void enableHPBar(bool enable);
    // Eggs of a higher order lie over others as a whole.
    void setEggSortingOrder(int order);

protected:
    void onCreated() override;
    // Bits of shell fly: "chips" at each blow, "burst" when it breaks.
    virtual void scatter(const std::string& shell);

private:
    friend class EggSpawnState;
    friend class EggDamageState;
    friend class EggDieState;
    friend class EggFadeOutState;

    void spawnEggDamage(const BigInt& damage);
    void breakOpen();

    Vector2 damageSpawnPoint_, hitPoint_;  // in its own space; numbers appear at the first
    float dieDuration_ = 1, fadeOutDuration_ = 1.333f;
    float numberSpread_ = 0;  // how far to each side of their point the numbers of blows appear

    engine::Link<ICombatController> combatCtrl_;  // none in the pool
    engine::Link<EggHPBarController> hpBar_;
    BigInt currentHP_, currentMaxHP_;
    std::vector<engine::Link<engine::Graphic>> allRenderers_;

    BOOST_DESCRIBE_CLASS(EggController, (PoolableComponent), (), (),
                         (damageSpawnPoint_, hitPoint_, dieDuration_, fadeOutDuration_, numberSpread_))
};

using EggControllerPool = TorqStage::CharacterControllerAssetsPool<std::string, EggController>;

class EggState : public AnimatedCharacterState<EggStateID, EggStateMachine> {
protected:
    void onCreated() override;

    engine::Link<EggController> eggCtrl;

    BOOST_DESCRIBE_CLASS(EggState, (AnimatedCharacterState), (), (), ())
};

// Stays hidden for a moment, so that the floors' eggs don't come in step, then rolls in.
class EggSpawnState final : public EggState {
    const EggStateID& state() const override { return EggStateID::Spawn; }
    void _onEnter(const EggStateID* prevState, const Value& param) override;
    void _onExit(const EggStateID& nextState) override;
    void _update(float deltaTime) override;

    float longestWait_ = 0.5f, wait_ = 0;
    bool spawned_ = false;
    BOOST_DESCRIBE_CLASS(EggSpawnState, (EggState), (), (), (longestWait_))
};

class EggIdleState final : public EggState {
    const EggStateID& state() const override { return EggStateID::Idle; }
    BOOST_DESCRIBE_CLASS(EggIdleState, (EggState), (), (), ())
};

// Each blow begins it anew. An egg that survives stays in it; the shell of the others gives way while it lasts.
class EggDamageState final : public EggState {
    const EggStateID& state() const override { return EggStateID::Damage; }
    void _onEnter(const EggStateID* prevState, const Value& param) override;
    void _update(float deltaTime) override;

    bool yielded_ = false, open_ = false;
    BOOST_DESCRIBE_CLASS(EggDamageState, (EggState), (), (), ())
};

// What the egg was worth appears, and is earned at the end.
class EggDieState final : public EggState {
    const EggStateID& state() const override { return EggStateID::Die; }
    void _onEnter(const EggStateID* prevState, const Value& param) override;
    void _update(float deltaTime) override;
    BOOST_DESCRIBE_CLASS(EggDieState, (EggState), (), (), ())
};

class EggFadeOutState final : public EggState {
    const EggStateID& state() const override { return EggStateID::FadeOut; }
    void _update(float deltaTime) override;
    BOOST_DESCRIBE_CLASS(EggFadeOutState, (EggState), (), (), ())
};

}  // namespace Kelmar::inline Hoardkeep
