#pragma once

#include "engine/figure.h"
#include "host/pools/component_pool.h"
#include "host/state/component_state_machine.h"

// What all actors of the tower have in common: a component that a state machine beside it drives.
namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;
using TorqStage::PoolableComponent;

// One step of a way. True when the actor is there.
inline bool approach(engine::SceneObject& actor, Vector3 goal, float step) {
    const Vector3 way = goal - actor.position();
    const bool arrived = way.length() <= step;
    actor.setPosition(arrived ? goal : actor.position() + way * (step / way.length()));
    return arrived;
}

// Its machine starts before whoever took the actor from its pool can tell it anything.
template <class CSM>
class PoolableComponentStateController : public PoolableComponent {
public:
    const engine::Link<CSM>& stateMachine() const { return stateMachine_; }
    void start() override {
        PoolableComponent::start();
        stateMachine_->start();
    }
    void clear() override { stateMachine_->clear(); }

protected:
    void onCreated() override {
        PoolableComponent::onCreated();
        stateMachine_ = object().template get<CSM>();
    }

private:
    engine::Link<CSM> stateMachine_;

    BOOST_DESCRIBE_CLASS(PoolableComponentStateController, (PoolableComponent), (), (), ())
};

// An actor with a figure.
template <class CSM>
class AnimatedComponentStateController : public PoolableComponentStateController<CSM> {
    using Base = PoolableComponentStateController<CSM>;

public:
    void start() override {
        Base::start();
        setTimeScale(1);
    }
    void clear() override {
        Base::clear();
        animCtrl_->clear();
    }
    const engine::Link<engine::Figure>& animCtrl() const { return animCtrl_; }
    void playAnim(const std::string& name, bool loop) { animCtrl_->play(0, name, loop); }
    bool isCurrentAnimEnd() const { return animCtrl_->isDone(0); }  // a loop has none
    void setTimeScale(float speed) { animCtrl_->setSpeed(speed); }  // of the figure's clips

protected:
    void onCreated() override {
        Base::onCreated();
        animCtrl_ = this->object().template getInChildren<engine::Figure>(true);
    }

private:
    engine::Link<engine::Figure> animCtrl_;

    BOOST_DESCRIBE_CLASS(AnimatedComponentStateController, (PoolableComponent), (), (), ())
};

// A state that plays a clip, which its template names, from its beginning on.
template <class A, class CSM>
class AnimatedCharacterState : public TorqStage::State<A> {
protected:
    void onCreated() override { actor_ = this->object().template get<AnimatedComponentStateController<CSM>>(); }
    void _onEnter(const A*, const Value&) override {
        if (playOnEnter_) playAnimation();
    }
    void _update(float) override {}
    void playAnimation() {
        if (!animationName_.empty()) actor_->playAnim(animationName_, loop_);
    }

private:
    engine::Link<AnimatedComponentStateController<CSM>> actor_;
    std::string animationName_;
    bool loop_ = false, playOnEnter_ = true;

    BOOST_DESCRIBE_CLASS(AnimatedCharacterState, (TorqStage::StateBase), (), (), (animationName_, loop_, playOnEnter_))
};

}  // namespace Kelmar::inline Hoardkeep
