#include "online/server_controller.h"

#include "core/parse.h"
#include "core/process_wide.h"

namespace Kelmar {

const Ref<ServerController>& ServerController::instance() { return singleton<ServerController>(); }

bool ServerController::requireSynchronization() const {
    const DateTime now = WallClock::now();
    return !cache_ || now < lastSyncTime_ || (now - lastSyncTime_).totalMinutes() > 15;
}

Ref<Future<bool>> ServerController::synchronizeServerTime() {
    if (!requireSynchronization()) return cache_;
    SynchronizedTime::setInitialized(false);
    const auto answer = getTime_ ? getTime_() : Future<>::failure<DateTime>("Client Not Log In");
    cache_ = answer
                 ->andThen([this](const Validation<DateTime>& time) {
                     if (time.hasException()) return SynchronizedTime::setInitialized(true);
                     SynchronizedTime::synchronize(time.value());
                     lastSyncTime_ = WallClock::now();
                 })
                 ->map([](DateTime) { return true; });
    return cache_;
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
