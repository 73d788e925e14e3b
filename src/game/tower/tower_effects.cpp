/*
 * Runs the tower's short effects on pooled objects: onCreated wires an object up once, start
 * resets it for another use, and recycle gives it back. What ends a use differs: the finished
 * tween for a damage number, elapsed time for a coin, the last stopped particles for a projectile.
 * Overrides call the PoolableComponent version first.
 */
#include "game/tower/tower_effects.h"

#include "core/random.h"
#include "game/shell/sprite_atlas_manager.h"
#include "ui/scope.h"

namespace Kelmar::inline Hoardkeep {

void EggDamageController::onCreated() {
    PoolableComponent::onCreated();
    panel_ = std::make_shared<TorqStage::UI::TweenElement>();
    panel_->setTweenFinishCallback([this](const std::string&) { recycle(); });
    object().get<TorqStage::UI::TorqScope>()->setProperty(panel_->map());
}
void EggDamageController::start() {
    PoolableComponent::start();
    panel_->startTween("scaleUp");
}

void EggUIPanel::showHP(const BigInt& current, const BigInt& max) {
    // The fill is the share of life that is gone: with 30 of 120 left it is 1 - 0.25 = 0.75.
    hpFill_ = 1 - BigIntFloat::divideToFloat01(current, max);
}

void EggHPBarController::onCreated() {
    PoolableComponent::onCreated();
    object().get<TorqStage::UI::TorqScope>()->setProperty(panel_.map());
}

void DropCoinAnimController::onCreated() {
    PoolableComponent::onCreated();
    coin_ = object().getInChildren<engine::SpriteRenderer>(true);
    animator_ = object().getInChildren<engine::Animator>(true);
}
void DropCoinAnimController::start() {
    PoolableComponent::start();
    time_ = 0;
}
void DropCoinAnimController::initialize(const std::string& icon, Vector3 chest) {
    coin_->setSprite(SpriteAtlasManager::instance()->getSprite(icon));
    // The flight starts where the object stands now, so it has to be placed before this call.
    from_ = object().position();
    chest_ = chest;
}
void DropCoinAnimController::onFrame(float delta) {
    // In seconds: the coin waits until 0.6, reaches the chest at 1.0 and is recycled at 2. At 0.8
    // the fraction below is 0.2 / 0.4, half the way.
    constexpr float popoutDelay = 0.6f, flight = 0.4f, totalDuration = 2;
    // True just in the frame that crosses the delay, as from 0.59 to 0.61, so the trigger fires
    // once per use.
    if (time_ < popoutDelay && time_ + delta >= popoutDelay) animator_->trigger("dropCoinTrigger");
    time_ += delta;
    // The animator lifts and turns it on its way.
    object().setPosition(lerp(from_, chest_, std::clamp((time_ - popoutDelay) / flight, 0.0f, 1.0f)));
    if (time_ >= totalDuration) recycle();
}

void FloorUnlockAnimController::initialize(const std::string& background) {
    bgRenderer_->setSprite(SpriteAtlasManager::instance()->getSprite(background));
}

void TowerProjectileController::onCreated() {
    PoolableComponent::onCreated();
    for (const auto& particles : object().getAllInChildren<engine::Particles>(true))
        particles_.push_back(particles->stopped.register_([this] {
            if (--flying_ == 0) recycle();
        }));
}
void TowerProjectileController::start() {
    PoolableComponent::start();
    // The registrations also serve as the count: with three particle systems, the third to stop
    // recycles the object.
    flying_ = static_cast<int>(particles_.size());
}

}  // namespace Kelmar::inline Hoardkeep
