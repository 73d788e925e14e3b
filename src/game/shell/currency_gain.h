#pragma once

#include "engine/graphic.h"
#include "futures/future_with_progress.h"
#include "host/pools/poolable_component.h"
#include "rules/money/currency.h"
#include "ui/widget_binder.h"

// What a player sees when money or a ticket comes in. Whoever shows it has credited the amount already.
namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Coins or gems that fly to their place in the upper bar.
class CurrencyGainController final : public TorqStage::PoolableComponent {
public:
    void start() override;

private:
    BOOST_DESCRIBE_CLASS(CurrencyGainController, (PoolableComponent), (), (), ())
};

// A ticket that grows, flies to the button that it is good for, and fades there.
class GachaTicketGainController : public TorqStage::PoolableComponent {
public:
    void startAnimation(Vector3 worldPosition);

protected:
    void fly(Vector2 fromPixel);
    virtual Vector2 endPoint() const;
    // A place on the upper edge of what is free of notches, in parts of the width.
    Vector2 upperEdge(float part) const;

    Vector2 endPointOffSet_{120, 250};  // right of and below the upper left corner

private:
    enum class State { ScaleUp, Move, ScaleDown };

    void onCreated() override;
    void onFrame(float delta) override;
    void show(float part);  // how large and how opaque

    float ticketMovingSpeed_ = 1000;  // canvas units a second
    float ticketScaleUpTime_ = 0.4f, ticketScaleDownTime_ = 0.5f;

    engine::Link<engine::Image> ticketImage_;
    State currentState_ = State::ScaleUp;
    Vector2 startPoint_, endPoint_;
    float totalMoveTime_ = 0, elapsedTime_ = 0;

    BOOST_DESCRIBE_CLASS(GachaTicketGainController, (PoolableComponent), (), (),
                         (endPointOffSet_, ticketMovingSpeed_, ticketScaleUpTime_, ticketScaleDownTime_))
};

// The same for a token of an invasion, from the widget that brought it. Its end counts from the middle of the upper
// edge, and upwards.
class InvasionTokenGainController final : public GachaTicketGainController {
public:
    void startTokenAnimation(const engine::Rect& from);

private:
    Vector2 endPoint() const override { return upperEdge(0.5f) + endPointOffSet_; }

    BOOST_DESCRIBE_CLASS(InvasionTokenGainController, (GachaTicketGainController), (), (), ())
};

// Sends a token off from its widget each time the model writes "animatorPlay".
class InvasionTokenGainBinder final : public TorqStage::UI::WidgetBinder {
    void onCreated() override { findControl(myRectTransform_); }
    void monitorProperties() override;

    engine::Link<engine::Rect> myRectTransform_;
    BOOST_DESCRIBE_CLASS(InvasionTokenGainBinder, (WidgetBinder), (), (), (myRectTransform_))
};

// All of them. They are loaded with the first world, and nothing is shown before.
struct CurrencyGainPool {
    static std::vector<Ref<FutureWithProgress<bool>>> load();
    static void play(CurrencyType currency);
    static void playTicket(Vector3 worldPosition);
    static void playToken(const engine::Rect& from);
};

}  // namespace Kelmar::inline Hoardkeep
