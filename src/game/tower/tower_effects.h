#pragma once

#include "engine/animator.h"
#include "engine/particles.h"
#include "game/shell/template_pools.h"
#include "game/tower/component_state_controller.h"
#include "rules/money/big_int_float.h"
#include "ui/display_elements.h"

// What appears in the tower for a moment and goes back to its pool by itself. The tower's root shows them, and sends
// back whatever is left when a world is torn down.
namespace Kelmar::inline Hoardkeep {

// The number of a blow.
class EggDamageController final : public PoolableComponent {
public:
    void start() override;
    void setDamage(const BigInt& damage) { panel_->write("damage", BigIntHelper::toDisplayString(damage)); }

private:
    void onCreated() override;

    Ref<TorqStage::UI::TweenElement> panel_;

    BOOST_DESCRIBE_CLASS(EggDamageController, (PoolableComponent), (), (), ())
};

// The life over an egg.
class EggUIPanel : public TorqStage::UI::UIElement {
public:
    virtual void showHP(const BigInt& current, const BigInt& max);

private:
    TorqStage::UI::Property<float> hpFill_{*this, "hpbar.fillHorizontal"};
};

// The same as an effect, which an egg takes while it shows its life.
class EggHPBarController final : public PoolableComponent {
public:
    void showHP(const BigInt& current, const BigInt& max) { panel_.showHP(current, max); }

private:
    void onCreated() override;

    EggUIPanel panel_;

    BOOST_DESCRIBE_CLASS(EggHPBarController, (PoolableComponent), (), (), ())
};

// The coin that a broken egg leaves: hidden until the shell has burst, then it jumps into the chest.
class DropCoinAnimController final : public PoolableComponent {
public:
    void start() override;
    void initialize(const std::string& icon, Vector3 chest);

private:
    void onCreated() override;
    void onFrame(float delta) override;

    engine::Link<engine::SpriteRenderer> coin_;
    engine::Link<engine::Animator> animator_;
    Vector3 from_, chest_;
    float time_ = 0;

    BOOST_DESCRIBE_CLASS(DropCoinAnimController, (PoolableComponent), (), (), ())
};

// The earth that shakes and falls away from a floor that has been bought.
class FloorUnlockAnimController final : public PoolableComponent {
public:
    void initialize(const std::string& background);

private:
    engine::Link<engine::SpriteRenderer> bgRenderer_;

    BOOST_DESCRIBE_CLASS(FloorUnlockAnimController, (PoolableComponent), (), (), (bgRenderer_))
};

// What flies from a dragon to an egg, what bursts where it lands, and the bits of shell. It is gone with the last of
// its particles.
class TowerProjectileController final : public PoolableComponent {
public:
    void start() override;
    void clear() override { object().setLocalAngles({}); }

private:
    void onCreated() override;

    std::vector<Ref<Registration>> particles_;
    int flying_ = 0;

    BOOST_DESCRIBE_CLASS(TowerProjectileController, (PoolableComponent), (), (), ())
};

using TowerProjectilePool = TorqStage::CharacterControllerAssetsPool<std::string, TowerProjectileController>;

}  // namespace Kelmar::inline Hoardkeep
