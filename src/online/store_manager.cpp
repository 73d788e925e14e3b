/*
 * Opens the game's page in the store and runs the rating inside the game in two steps: a request
 * that yields a text, and a launch that uses it up. The manager keeps the futures of both steps,
 * so calls share a pending request and two launches can't overlap. The default review service
 * answers through OutsideWorld, where either step can be made to fail.
 */
#include "online/store_manager.h"

#include "engine/device.h"
#include "engine/log.h"
#include "engine/preferences.h"
#include "online/outside_world.h"

namespace Kelmar {
namespace {

template <class T>
Ref<Future<T>> answer(const char* call, const char* error, T result) {
    const Promise<T> promise;
    OutsideWorld::instance()->answer(
        [=] { OutsideWorld::instance()->takeFailure(call) ? promise.reject(error) : promise.resolve(result); });
    return promise.future();
}

}  // namespace

Ref<Future<std::string>> IStoreReview::requestReviewFlow() {
    return answer("RequestReview", "ErrorRequestingFlow", std::string("review"));
}
Ref<Future<bool>> IStoreReview::launchReviewFlow(const std::string&) {
    return answer("LaunchReview", "ErrorLaunchingFlow", true);
}

void TorqStoreManager::openStoreURL() const {
    const std::string store = engine::Settings::get(STORE_ADDRESS);
    if (appID_.empty() || store.empty()) return engine::Log::warning("Store Manager not initialized");
    engine::Device::openUrl(store + "/store/apps/details?id=" + appID_);
}

void TorqStoreManager::openStoreReviewURL() const {
    if (appID_.empty() || !engine::Device::current().mobile) return openStoreURL();
    engine::Device::openUrl("market://details?id=" + appID_);
}

Ref<Future<bool>> TorqStoreManager::openInAppReview() {
    // A failed request is kept too: only launchReview clears it, and a failure never gets there.
    if (!requestReview_) requestReview_ = Service<IStoreReview>::get().requestReviewFlow();
    return requestReview_->flatmap([this](const std::string& reviewInfo) { return launchReview(reviewInfo); });
}

Ref<Future<bool>> TorqStoreManager::launchReview(const std::string& reviewInfo) {
    // Two calls that wait for the same request both arrive here; the second is refused while the
    // first one's launch runs.
    if (launchReview_ && !launchReview_->isCompleted())
        return Future<>::failure<bool>("In-app Review already launching");
    requestReview_ = {};  // good for one rating
    return launchReview_ = Service<IStoreReview>::get().launchReviewFlow(reviewInfo);
}

}  // namespace Kelmar
