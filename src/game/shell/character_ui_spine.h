#pragma once

#include "engine/figure.h"
#include "host/pools/component_pool.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// A dragon or manager on a screen, taken from the pool of its model. `recycle` is the way back.
class CharacterUISpineController final : public engine::Component, public TorqStage::IPoolableComponent {
public:
    void assignPool(IObjectPool* pool) { pool_ = pool, inPool_ = true; }
    bool inPool() const override { return inPool_; }
    void setInPool(bool inPool) override { inPool_ = inPool; }

    void start() override;
    void startWithAnimation(const std::string& name);
    void playAnimation(const std::string& name, bool loop) { figure_->play(0, name, loop); }
    void setSkin(const std::string& skin) { figure_->setSkin(skin.empty() ? initialSkin_ : skin); }
    void resetScale() { object().setLocalScale(initialScale_); }
    void recycle();
    void clear() override;

    // Told the name of each animation that has come to its end.
    Procedure<std::string> onAnimationComplete;

private:
    void onCreated() override;

    engine::Link<engine::Figure> figure_;
    Vector3 initialScale_;
    std::string initialSkin_;
    IObjectPool* pool_ = nullptr;
    bool inPool_ = false;
    Ref<Registration> completed_;
    BOOST_DESCRIBE_CLASS(CharacterUISpineController, (engine::Component), (), (), ())
};

// All models that screens show, by their names.
class CharacterUISpinePool final
    : public TorqStage::CharacterControllerAssetsPool<std::string, CharacterUISpineController> {
public:
    static const Ref<CharacterUISpinePool>& instance();
    // Calls back with the model once its template "UIModels/…" is there; never, when there is none.
    void request(const std::string& modelName, Procedure<> whenReady);

private:
    Pool createPool(const std::string& modelName, const Ref<engine::SceneObject>& asset) override;
};

}  // namespace Kelmar::inline Hoardkeep
