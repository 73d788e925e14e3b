#pragma once

#include "game/tower/egg_controller.h"
#include "game/tower/tower_effects.h"
#include "rules/items/inventory_item.h"

namespace Kelmar::inline Hoardkeep {

class TowerState;

class DragonStateID final : public TorqStage::StateID {
public:
    using StateID::StateID;
    static const DragonStateID Idle, Attack;
};

class TowerStateMachine final : public TorqStage::ComponentStateMachine<DragonStateID, TowerState> {
    BOOST_DESCRIBE_CLASS(TowerStateMachine, (engine::Component), (), (), ())
};

// A dragon at work. It attacks its arena's front egg as often as its speed allows, and changes the arena by its skill
// while that runs. It follows the item that the player owns: level, skill and talents.
class DragonController final : public AnimatedComponentStateController<TowerStateMachine> {
public:
    void initialize(ICombatController& arena, const Ref<const DragonItem>& dragon);
    void clear() override;

    // Seconds from one attack to the next.
    float duration() const { return 1 / (info_->attackSpeed * modifier_.attackSpeedMultiplier); }
    // The arena's front egg, if it can be attacked.
    engine::Link<EggController> getTarget() const;
    void showProjectile(EggController& target);
    void attack(const engine::Link<EggController>& target);
    void cheer() { playAnim("Happy", false); }  // for a moment

private:
    friend class TowerIdleState;
    friend class TowerAttackState;

    void onCreated() override;
    void updateCharacter(const Ref<const DragonItem>& dragon);
    void setSkillActive(bool active);
    void skillAttack(const engine::Link<EggController>& target);
    void normalAttack(const engine::Link<EggController>& target);
    engine::Routine hits(engine::Link<EggController> target, float count);

    engine::Link<engine::SceneObject> projectileSpawnPoint_;

    engine::Link<ICombatController> combatCtrl_;
    Ref<const DragonInfo> info_;
    BigIntFloat damage_;  // of one hit, before the modifier
    DragonModifier modifier_;
    bool isSkillActive_ = false;
    engine::Link<TowerProjectileController> projectile_;  // the last one
    RegistrationGroup registrations_;
    Ref<Registration> cheered_;

    BOOST_DESCRIBE_CLASS(DragonController, (PoolableComponent), (), (), (projectileSpawnPoint_))
};

using DragonControllerPool = TorqStage::CharacterControllerAssetsPool<std::string, DragonController>;

// Fills the pools of a dragon, its blow and its hit.
Ref<FutureWithProgress<bool>> loadDragon(const DragonInfo& info, int count);

class TowerState : public AnimatedCharacterState<DragonStateID, TowerStateMachine> {
protected:
    void onCreated() override;

    engine::Link<DragonController> dragonCtrl;

    BOOST_DESCRIBE_CLASS(TowerState, (AnimatedCharacterState), (), (), ())
};

class TowerIdleState final : public TowerState {
    const DragonStateID& state() const override { return DragonStateID::Idle; }
    void _onEnter(const DragonStateID* prevState, const Value& param) override;
    void _update(float deltaTime) override;
    BOOST_DESCRIBE_CLASS(TowerIdleState, (TowerState), (), (), ())
};

// One attack. It lasts as long as the pause between two attacks, and its clip runs at the speed that fills it. The
// damage lands at a moment of the attack, whatever the projectile does.
class TowerAttackState final : public TowerState {
    const DragonStateID& state() const override { return DragonStateID::Attack; }
    bool _isReady(const Value& param) override;
    void _onEnter(const DragonStateID* prevState, const Value& param) override;
    void _update(float deltaTime) override;

    float delayForProjectile_ = 0.35f, delayForDamage_ = 0.52f;  // parts of the attack
    float duration_ = 0;
    bool shownProjectile_ = false, shownDamage_ = false;
    engine::Link<EggController> target_;
    BOOST_DESCRIBE_CLASS(TowerAttackState, (TowerState), (), (), (delayForProjectile_, delayForDamage_))
};

}  // namespace Kelmar::inline Hoardkeep
