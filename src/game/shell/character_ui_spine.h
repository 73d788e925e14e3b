#pragma once

#include "core/process_wide.h"
#include "engine/figure.h"
#include "host/pools/component_pool.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A dragon or manager on a screen, taken from the pool of its model. `recycle` is the way back.
class CharacterUISpineController final : public TorqStage::PoolableComponent {
public:
    void start() override;
    void startWithAnimation(const std::string& name);
    void playAnimation(const std::string& name, bool loop) { figure_->play(0, name, loop); }
    void setSkin(const std::string& skin) { figure_->setSkin(skin.empty() ? initialSkin_ : skin); }
    void setColour(Colour colour) { figure_->setColour(colour); }
    void resetScale() { object().setLocalScale(initialScale_); }
    void recycle() override;
    void clear() override;

    // Told the name of each animation that has come to its end.
    Procedure<std::string> onAnimationComplete;

private:
    void onCreated() override;

    engine::Link<engine::Figure> figure_;
    Vector3 initialScale_;
    std::string initialSkin_;
    Ref<Registration> completed_;
    BOOST_DESCRIBE_CLASS(CharacterUISpineController, (TorqStage::PoolableComponent), (), (), ())
};

// All models that screens show, by their names.
class CharacterUISpinePool final
    : public TorqStage::CharacterControllerAssetsPool<std::string, CharacterUISpineController> {
public:
    static const Ref<CharacterUISpinePool>& instance() { return singleton<CharacterUISpinePool>(); }
    // Calls back with the model once its template "UIModels/…" is there; never, when there is none.
    void request(const std::string& modelName, Procedure<> whenReady);
};

}  // namespace Kelmar::inline Hoardkeep
