#pragma once

#include "game/tower/combat_controller.h"
#include "game/tower/component_state_controller.h"
#include "rules/tower/adjusted_level_info.h"
#include "rules/tower/floor_record.h"

namespace Kelmar::inline Hoardkeep {

class DragonController;
class FloorState;
class FloorUIPanel;

class FloorStateID final : public TorqStage::StateID {
public:
    using StateID::StateID;
    static const FloorStateID Idle, Unlock, Unblock, SpawnEgg, Battle;
};

class FloorStateMachine final : public TorqStage::ComponentStateMachine<FloorStateID, FloorState> {
    BOOST_DESCRIBE_CLASS(FloorStateMachine, (engine::Component), (), (), ())
};

// One storey of the tower: a row of eggs, and the dragon that breaks them. Eggs come one after another until the row is
// complete; the next row begins when all of them are gone. What they were worth piles up in the floor's record.
class FloorController final : public PoolableComponentStateController<FloorStateMachine>, public ICombatController {
public:
    void initialize(const std::string& mapID, int floor, int eggSkinIndex);
    void clear() override;

    const std::string& mapID() const { return mapID_; }
    int floor() const { return floor_; }  // 1 is the top one
    int eggSkinIndex() const { return eggSkinIndex_; }
    Ref<const FloorRecord> record() const;
    std::string earthSprite() const;                                      // what fills it until it is opened
    Vector3 stopPoint() const { return elevatorStopPoint_->position(); }  // of the elevator
    bool isBeingDug() const;  // it has been bought, and the drill is still on its way
    // What the dragon's skill changes here; neutral without one.
    Ref<SingleSeq<DragonModifier>> modifierSeq() const { return modifierSeq_; }

    void cheer();             // the dragon is happy for a moment
    void upperFloorOpened();  // this one can be bought from now on
    void showPouring(const BigInt& poured);  // while the cage loads its money

    // For the floor's states
    bool canSpawnNext() const { return unlocked_ && !spawningEgg_ && canSpawn_ && eggCount() < maxEgg_; }
    void spawn();

    engine::Link<EggController> getFrontEgg() const override { return eggs_.empty() ? nullptr : eggs_.front(); }
    bool canUseSkill() const override { return true; }
    void setModifier(const DragonModifier& modifier) override;
    void attackMultipleEgg(const BigIntFloat& damage, int eggCount) override;
    void instantKillMultipleEgg(int eggCount) override;
    void onEggSpawned(EggController& egg) override;
    void eggDieOnEnter(EggController& egg) override;
    void onEggDie(EggController&) override { generateMoney(); }
    void onEggFadeOut(EggController& egg) override;

private:
    void onCreated() override;

    int eggCount() const { return static_cast<int>(eggs_.size()); }
    std::vector<engine::Link<EggController>> frontEggs(int count) const;
    void updateRecord(const Ref<const FloorRecord>& record, const Ref<const FloorRecord>& old);
    void updateStats();
    void updateReward();
    void spawnDragon(Guid id);
    void clearDragon();
    void generateMoney();

    engine::Link<engine::SceneObject> dragonSpawnPoint_, eggMoveDest_, elevatorStopPoint_, chest_;

    Ref<FloorUIPanel> floorUIPanel_;
    std::string mapID_;
    int floor_ = 0, eggSkinIndex_ = 1;
    CurrencyType currencyType_{};
    int maxEgg_ = 0;  // in a row
    BigInt reward_;   // for one egg
    float respawnTime_ = 0;
    bool unlocked_ = false;
    bool canSpawn_ = false;           // this row isn't complete yet
    int chainSpawnCurrentIndex_ = 0;  // the place of its next egg
    engine::Link<DragonController> dragon_;
    std::vector<engine::Link<EggController>> eggs_;  // that can be attacked, the first one in front
    engine::Link<EggController> spawningEgg_;
    Ref<MutableSingleSeq<DragonModifier>> modifierSeq_;
    RegistrationGroup registrations_, dragonRegistrations_;

    BOOST_DESCRIBE_CLASS(FloorController, (PoolableComponent), (), (),
                         (dragonSpawnPoint_, eggMoveDest_, elevatorStopPoint_, chest_))
};

using FloorControllerPool = TorqStage::CharacterControllerAssetsPool<std::string, FloorController>;

class FloorState : public TorqStage::State<FloorStateID> {
protected:
    void onCreated() override { floorCtrl = object().get<FloorController>(); }
    void _update(float) override {}
    bool goTo(const FloorStateID& state, const Value& param = {}) {
        return floorCtrl->stateMachine()->tryGoToState(state, param);
    }

    engine::Link<FloorController> floorCtrl;

    BOOST_DESCRIBE_CLASS(FloorState, (TorqStage::StateBase), (), (), ())
};

// Waits until an egg can come.
class FloorIdleState final : public FloorState {
    const FloorStateID& state() const override { return FloorStateID::Idle; }
    void _update(float) override { goTo(FloorStateID::SpawnEgg); }
    BOOST_DESCRIBE_CLASS(FloorIdleState, (FloorState), (), (), ())
};

class FloorSpawnEggState final : public FloorState {
    const FloorStateID& state() const override { return FloorStateID::SpawnEgg; }
    bool _isReady(const Value&) override { return floorCtrl->canSpawnNext(); }
    void _onEnter(const FloorStateID*, const Value&) override { floorCtrl->spawn(); }
    BOOST_DESCRIBE_CLASS(FloorSpawnEggState, (FloorState), (), (), ())
};

// The wait between two eggs, in seconds.
class FloorBattleState final : public FloorState {
    const FloorStateID& state() const override { return FloorStateID::Battle; }
    void _onEnter(const FloorStateID*, const Value& param) override { wait_ = param.get<float>(); }
    void _update(float) override;

    float wait_ = 0;
    BOOST_DESCRIBE_CLASS(FloorBattleState, (FloorState), (), (), ())
};

// The floor has been bought: its earth, the sprite given by name, falls away.
class FloorUnlockState final : public FloorState {
public:
    void clear() override;

private:
    const FloorStateID& state() const override { return FloorStateID::Unlock; }
    void _onEnter(const FloorStateID*, const Value& param) override;
    void _onExit(const FloorStateID&) override { recycleAnim(); }
    void _update(float) override;
    void recycleAnim();

    float delay_ = 1;
    engine::Link<PoolableComponent> anim_;
    BOOST_DESCRIBE_CLASS(FloorUnlockState, (FloorState), (), (), (delay_))
};

// Its rocks have been cleared.
class FloorUnblockState final : public FloorState {
    const FloorStateID& state() const override { return FloorStateID::Unblock; }
    void _update(float) override;

    float delay_ = 1;
    BOOST_DESCRIBE_CLASS(FloorUnblockState, (FloorState), (), (), (delay_))
};

}  // namespace Kelmar::inline Hoardkeep
