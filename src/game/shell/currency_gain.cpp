#include "game/shell/currency_gain.h"

#include <algorithm>
#include <numbers>

#include "core/scheduling/scheduler.h"
#include "engine/animator.h"
#include "engine/camera.h"
#include "engine/device.h"
#include "game/shell/template_pools.h"
#include "ui/ui_controller.h"

namespace Kelmar::inline Hoardkeep {
namespace {

std::string nameOf(CurrencyType currency) { return "CurrencyGain_" + enumName(currency); }

// Over the screens and their bars, but below all popups: those that are open, and those that open meanwhile.
void showBelowPopups(engine::SceneObject& effect) {
    const auto& ui = TorqStage::UI::UIController::instance();
    effect.setParent(ui->uiRoot(), false);
    effect.setLocalScale({1, 1, 1});
    for (auto* popup : ui->popupUIStack) popup->bringToFront();
    effect.setActive(true);
}

}  // namespace

void CurrencyGainController::start() {
    PoolableComponent::start();
    showBelowPopups(object());
    if (const auto animator = object().getInChildren<engine::Animator>(true)) animator->play("fly");
    SchedulerExtension::addFixTimeImmediate(*SchedulerFactory::getScheduler(), 2, [self = engine::Link(this)] {
        if (self) self->recycle();
    });
}

void GachaTicketGainController::onCreated() {
    PoolableComponent::onCreated();
    ticketImage_ = object().getInChildren<engine::Image>(true);
}

void GachaTicketGainController::startAnimation(Vector3 worldPosition) {
    const auto cameras = engine::Camera::all();
    if (cameras.empty()) return recycle();
    const Vector2 pixel(cameras.front()->toScreen(worldPosition)), screen = engine::Device::current().screen;
    fly({std::clamp(pixel.x, 0.0f, screen.x),
         std::clamp(pixel.y, 0.0f, screen.y)});  // a deep floor may be out of sight
}

Vector2 GachaTicketGainController::upperEdge(float part) const {
    const engine::Device& device = engine::Device::current();
    Vector2 edge = object().rect()->toLocal({device.screen.x * part, device.screen.y - device.safeArea.y});
    edge.x = std::clamp(edge.x, -540.0f, 540.0f);  // in wide windows the bars keep to the middle
    return edge;
}

Vector2 GachaTicketGainController::endPoint() const {
    return upperEdge(0) + Vector2{endPointOffSet_.x, -endPointOffSet_.y};
}

void GachaTicketGainController::fly(Vector2 fromPixel) {
    showBelowPopups(object());
    startPoint_ = object().rect()->toLocal(fromPixel);
    endPoint_ = endPoint();
    totalMoveTime_ = (endPoint_ - startPoint_).length() / ticketMovingSpeed_;
    currentState_ = State::ScaleUp;
    elapsedTime_ = 0;
    ticketImage_->object().rect()->setAt(startPoint_);
    show(0);
}

void GachaTicketGainController::show(float part) {
    ticketImage_->setColour({1, 1, 1, part});
    ticketImage_->object().setLocalScale(Vector3{1, 1, 1} * part);
}

void GachaTicketGainController::onFrame(float delta) {
    const auto partOf = [this](float time) { return std::min(elapsedTime_ / time, 1.0f); };
    const auto endAfter = [this](float time, State next) {
        if (elapsedTime_ < time) return;
        currentState_ = next;
        elapsedTime_ = 0;
    };
    switch (currentState_) {
        case State::ScaleUp:
            show(partOf(ticketScaleUpTime_));
            endAfter(ticketScaleUpTime_, State::Move);
            break;
        case State::Move:  // a fast start and a soft arrival
            ticketImage_->object().rect()->setAt(
                lerp(startPoint_, endPoint_, std::sin(partOf(totalMoveTime_) * std::numbers::pi_v<float> / 2)));
            endAfter(totalMoveTime_, State::ScaleDown);
            break;
        case State::ScaleDown:
            show(1 - partOf(ticketScaleDownTime_));
            if (elapsedTime_ >= ticketScaleDownTime_) return recycle();
    }
    elapsedTime_ += delta;
}

void InvasionTokenGainController::startTokenAnimation(const engine::Rect& from) {
    const auto corners = from.corners();
    fly((corners[0] + corners[2]) / 2);
}

void InvasionTokenGainBinder::monitorProperties() {
    WidgetBinder::monitorProperties();
    monitorProperty(TorqStage::UI::BinderProperty::animatorPlayProperty,
                    [this](const Value&) { CurrencyGainPool::playToken(*myRectTransform_); });
}

std::vector<Ref<FutureWithProgress<bool>>> CurrencyGainPool::load() {
    const std::string folder = "UI/CurrencyGainAnimation/";
    std::vector<Ref<FutureWithProgress<bool>>> loads;
    for (const CurrencyType currency : {CurrencyType::HardCurrency, CurrencyType::Soft0, CurrencyType::Soft1})
        loads.push_back(loadEffect<CurrencyGainController>(nameOf(currency), folder + nameOf(currency), 2));
    const std::string ticket = nameOf(CurrencyType::GachaTicket);
    loads.push_back(loadEffect<GachaTicketGainController>(ticket, folder + ticket, 2));
    const std::string token = nameOf(CurrencyType::InvasionToken);
    loads.push_back(loadEffect<InvasionTokenGainController>(token, folder + token, 2));
    return loads;
}

void CurrencyGainPool::play(CurrencyType currency) { takeEffect<CurrencyGainController>(nameOf(currency)); }

void CurrencyGainPool::playTicket(Vector3 worldPosition) {
    if (const auto ticket = takeEffect<GachaTicketGainController>(nameOf(CurrencyType::GachaTicket)))
        ticket->startAnimation(worldPosition);
}

void CurrencyGainPool::playToken(const engine::Rect& from) {
    if (const auto token = takeEffect<InvasionTokenGainController>(nameOf(CurrencyType::InvasionToken)))
        token->startTokenAnimation(from);
}

}  // namespace Kelmar::inline Hoardkeep
