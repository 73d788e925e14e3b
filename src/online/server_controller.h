#pragma once

#include "core/process_wide.h"
#include "futures/future.h"
#include "host/schedule/scheduler.h"
#include "online/synchronized_time.h"

namespace Kelmar {

// Decides when the server is asked for its time again.
class ServerController final : public Object {
public:
    using TimeSource = Function<Ref<Future<DateTime>>>;

    static const Ref<ServerController>& instance() { return singleton<ServerController>(); }
    // Where the time comes from, once there is a server to ask. Without one every attempt fails and the device's clock
    // holds.
    void setTimeSource(TimeSource source) { getTime_ = std::move(source); }

    bool requireSynchronization() const;
    // Succeeds once the clock is right. Calls in the quarter of an hour after a success share its answer.
    Ref<Future<bool>> synchronizeServerTime();

private:
    TimeSource getTime_;
    DateTime lastSyncTime_ = DateTime::minimum();
    Ref<Future<bool>> cache_;
    int attempts_ = 0;
};

// The game's scheduler: its dates are those of the corrected clock, and wait until that has settled.
class SynchronizedScheduler final : public TorqStage::Scheduler {
    DateTime getNow() const override { return SynchronizedTime::now(); }
    void processRealTimeTask() override {
        if (SynchronizedTime::initialized()) Scheduler::processRealTimeTask();
    }
};

struct TimeResolver {
    // "30s", "5m", "2h", "1d" or plain seconds.
    static int decodeTime(std::string_view str);
};

}  // namespace Kelmar
