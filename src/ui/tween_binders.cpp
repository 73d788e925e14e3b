#include "ui/tween_binders.h"

namespace TorqStage::UI {

void TweenBinder::onStarted() {
    setEnabled(false);
    WidgetBinder::onStarted();
    duration_ = getDuration();
}

void TweenBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    watch<std::string>(BinderProperty::playTweenProperty, [this](const std::string& id) { startTween(id); });
    watch<std::string>(BinderProperty::playTweenResetProperty, [this](const std::string& id) { resetTween(id); });
}

void TweenBinder::startTween(const std::string& id) {
    if (id != tweenId_) return;
    timer_ = 0;
    doTween(0);
    setEnabled(true);
    onStartTween();
}

void TweenBinder::resetTween(const std::string& id) {
    if (id != tweenId_) return;
    timer_ = 0;
    setEnabled(false);
    onResetTween();
}

void TweenBinder::onFrame(float delta) {
    doTween(timer_);
    if (timer_ < duration_) {
        timer_ += delta;
        return;
    }
    setEnabled(false);
    callBack(BinderProperty::tweenFinishCBProperty, {tweenId_});
}

void AnchoredDestPositionTweenBinder::onCreated() {
    findControl(myRectangle_);
    startingPos_ = myRectangle_->at();
}

void WidgetRawImageRectTweenBinder::doTween(float time) {
    Area part = myRawImage_->part();
    part.x = rectCurveX_.at(time);
    part.y = rectCurveY_.at(time);
    myRawImage_->setPart(part);
}

void ColorAlphaTweenBinder::doTween(float time) {
    Colour colour = getColor();
    colour.a = alphaCurve_.at(time);
    setColor(colour);
}

}  // namespace TorqStage::UI
