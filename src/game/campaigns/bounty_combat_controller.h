#pragma once

#include "game/tower/dragon_controller.h"
#include "rules/campaigns/bounty_mission_controller.h"
#include "ui/display_elements.h"
#include "ui/scope.h"

namespace Kelmar::inline Hoardkeep {

// The life over an enemy: what has been dealt already, out of what he stands.
class BountyEggUIPanel final : public EggUIPanel {
public:
    void setHPBar(bool enabled) { hpBar_ = enabled; }
    void showHP(const BigInt& current, const BigInt& max) override;

private:
    TorqStage::UI::Property<bool> hpBar_{*this, "hpbar.enable"};
};

// An outlaw: an egg of his own looks, who brings along what others borrow and whose life is seen from the start.
class BountyEggController final : public EggController {
public:
    void initialize(ICombatController& arena, const BigInt& maxHP);
    void clear() override;
    void enableHPBar(bool enable) override;

private:
    void onCreated() override;
    void scatter(const std::string& shell) override;

    BountyEggUIPanel panel_;

    BOOST_DESCRIBE_CLASS(BountyEggController, (EggController), (), (), ())
};

using BountyEggControllerPool = TorqStage::CharacterControllerAssetsPool<std::string, BountyEggController>;

// The arena of the bounty fights. The chosen dragons stand in it against a single enemy: he has to die before the clock
// of the fight's screen runs out. It is there from the first fight on, and switched off between two.
class BountyCombatController final : public engine::Component, public ICombatController {
public:
    static const engine::Link<BountyCombatController>& instance();

    // A fight is set up, started, decided, and cleaned up when its screen is left.
    void setupCombat(Difficulty difficulty, const std::vector<Ref<const DragonItem>>& selectedDragons);
    void startBattle();
    void handleGameOver();  // the time is up; harmless for whoever has won
    void cleanUp();

    void setPaused(bool paused) { paused_ = paused; }
    bool gameOver() const { return gameOver_; }  // there is no fight, or it has been decided
    // The enemy is dead. The win is settled once he has faded out, or when the player leaves before.
    bool wonTheGame() const { return enemy_ && !enemy_->isAlive(); }

private:
    void onCreated() override;
    void spawn();
    void spawnDragon(const Ref<const DragonItem>& dragon, const engine::Link<engine::SceneObject>& position);
    engine::Routine joinIn();
    void handleWin();
    void decide(bool win);

    // For the dragons and the enemy
    engine::Link<EggController> getFrontEgg() const override { return target_; }
    bool canChangeProjectileDirection() const override { return true; }
    bool isPaused() const override { return paused_; }
    void onEggSpawned(EggController& egg) override;
    void eggDieOnEnter(EggController& egg) override;
    void onEggDie(EggController&) override {}
    void onEggFadeOut(EggController&) override { handleWin(); }

    std::vector<engine::Link<engine::SceneObject>> dragonSpawnPoints_, dragonShadows_, eggSpawnPoints_;
    engine::Link<engine::SceneObject> bossSpawnPoint_;
    engine::Link<TorqStage::UI::TorqUIPanel> bountyMapPanel_;

    TorqStage::UI::UIElement map_;
    TorqStage::UI::Part<TorqStage::UI::SpriteElement> background_{map_, "map_bg"};
    TorqStage::UI::Part<TorqStage::UI::SpriteElement> beside_{map_, "map_side"};
    Difficulty difficulty_ = Difficulty::easy;
    BountyMissionItemInfo currentMissionInfo_;
    std::vector<engine::Link<DragonController>> dragons_;
    engine::Link<BountyEggController> enemy_;
    engine::Link<EggController> target_;  // the enemy, as soon as he has come in
    bool paused_ = true, gameOver_ = true;

    BOOST_DESCRIBE_CLASS(BountyCombatController, (engine::Component), (), (),
                         (dragonSpawnPoints_, dragonShadows_, eggSpawnPoints_, bossSpawnPoint_, bountyMapPanel_))
};

}  // namespace Kelmar::inline Hoardkeep
