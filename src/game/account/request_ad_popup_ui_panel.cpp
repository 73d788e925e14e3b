#include "game/account/request_ad_popup_ui_panel.h"

#include <algorithm>

#include "online/ad_service.h"
#include "online/synchronized_time.h"
#include "rules/texts/localization.h"

namespace Kelmar::inline Hoardkeep {

RequestAdPopupUIPanel::RequestAdPopupUIPanel() {
    cancelButton_.setLeftClick([this] { answer(false); });
    watchButton_.setLeftClick([this] { answer(true); });
    timer_.setTimerFormatter(LocalizationInfoManager::instance()->getLocalizedTimerSpriteDisplay("clock"));
}

Ref<Future<bool>> RequestAdPopupUIPanel::inquire(DailyLimitType type) {
    setUpPanel(type);
    promise_.emplace();
    showPanel();
    return promise_->future()->flatmap([type](bool watch) {
        return watch ? DailyLimitController::instance()->watchAdAndUseDailyLimit(type) : Future<>::success(false);
    });
}

void RequestAdPopupUIPanel::setUpPanel(DailyLimitType type) {
    const int limit = DailyLimitInfoManager::instance()->getBuffedDailyLimit(type);
    const int left = DailyLimitController::instance()->dailyLimitMap->getOrElse(type, 0);
    const auto& texts = *LocalizationInfoManager::instance();
    const std::string key = "RequestAdUI_" + toText(type);
    title_ = texts.getString(key + "_Title");
    description_ = texts.getString(key + (left > 0 ? "_Description" : "_LimitReached"));
    setWatchButton(false);
    watchButton_.icon.setEnabled(left <= 0);
    watchButton_.loadingTween.setEnabled(left > 0);
    timer_.setEnabled(left <= 0);
    const int setUp = ++setUps_;
    if (left <= 0) {
        currentFill_.setFill(0);
        used_ = "";
        // By then the new day has begun.
        timer_.setTimeUpCallback([this, type] { setUpPanel(type); });
        timer_.start(SynchronizedTime::timeUntil(SynchronizedTime::endOfDay()).totalSeconds() + 1);
        return;
    }
    timer_.reset();
    currentFill_.setFill(std::clamp(static_cast<float>(limit - left) / static_cast<float>(limit), 0.0f, 1.0f));
    used_ = std::to_string(limit - left) + "/" + std::to_string(limit);
    Service<IAdService>::get().getRewardedAdLoadingProgress()->onSuccess([this, setUp](bool loaded) {
        if (!loaded || setUp != setUps_) return;
        watchButton_.loadingTween.setEnabled(false);
        watchButton_.icon.setEnabled(true);
        setWatchButton(true);
    });
}

void RequestAdPopupUIPanel::setWatchButton(bool active) {
    watchButton_.setActive(active);
    watchButton_.icon.setCurrentState(activeIf(active));
}

void RequestAdPopupUIPanel::answer(bool watch) {
    cleanUpAndHide();
    if (const auto asked = std::exchange(promise_, {})) asked->resolve(watch);
}

}  // namespace Kelmar::inline Hoardkeep
