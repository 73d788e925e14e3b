#include "online/server_controller.h"

#include "core/parse.h"

namespace Kelmar {

bool ServerController::requireSynchronization() const {
    const DateTime now = WallClock::now();
    return !cache_ || now < lastSyncTime_ || (now - lastSyncTime_).totalMinutes() > 15;
}

Ref<Future<bool>> ServerController::synchronizeServerTime() {
    if (!requireSynchronization()) return cache_;
    SynchronizedTime::setInitialized(false);
    const auto answer = getTime_ ? getTime_() : Future<>::failure<DateTime>("Client Not Log In");
    // The attempt ends for those who wait for it before anybody hears what a listener of the clock threw.
    const auto failures = std::make_shared<Failures>();
    const auto end = [this, failures, attempt = ++attempts_](const Validation<DateTime>& time) {
        if (attempt != attempts_) return;  // a late answer: a newer one is on its way, or there
        if (!time.hasException()) lastSyncTime_ = WallClock::now();
        failures->attempt([&] {
            time.hasException() ? SynchronizedTime::setInitialized(true) : SynchronizedTime::synchronize(time.value());
        });
    };
    const auto result = cache_ = answer->andThen(end)->map([](DateTime) { return true; });
    answer->onComplete([failures](const Validation<DateTime>&) { failures->rethrow(); });
    return result;
}

int TimeResolver::decodeTime(std::string_view str) {
    if (str.empty()) throw FormatError("A length of time is empty");
    const char unit = str.back();
    const int seconds = unit == 'd' ? 86400 : unit == 'h' ? 3600 : unit == 'm' ? 60 : 1;
    if (unit == 'd' || unit == 'h' || unit == 'm' || unit == 's') str.remove_suffix(1);
    if (const auto number = parseInt(str)) return *number * seconds;
    throw FormatError("No length of time: " + std::string(str));
}

}  // namespace Kelmar
