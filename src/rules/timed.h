#pragma once

#include "core/scheduling/scheduler.h"
#include "online/synchronized_time.h"

namespace Kelmar::inline Hoardkeep {

// Something that runs for a while, by the corrected clock. What it keeps of its time is a `Moment`, and its owner has
// an `EndWatch`: then it takes its time, however often the clock is corrected. Once begun it runs until its end,
// whatever its start says. What is planned ahead asks `SynchronizedTime::isBetween`.
struct ITimed {
    virtual ~ITimed() = default;
    virtual DateTime startTime() const = 0;  // the maximum: never
    virtual DateTime expiryTime() const = 0;

    bool isActive() const;                                       // the end no longer belongs to it
    bool isValid() const { return startTime() < expiryTime(); }  // whatever the time is
    bool isStarted() const;
    bool isEnded() const;
    double remainingSeconds() const;  // negative after the end
};

// The same with a rest afterwards.
struct ICooldownTimed : ITimed {
    virtual DateTime cooldownEndTime() const = 0;

    bool isCooldown() const;
    bool isCooldownEnded() const;
    double remainingCooldownSeconds() const;
};

// Has its owner look at what runs for a while whenever some of it may have ended: at each end, and when the clock has
// settled, since that may have moved it. The owner stores again what it finds changed, and names the ends to come.
class EndWatch {
public:
    explicit EndWatch(Procedure<> look) : look_(std::move(look)) {}

    void start();  // after a load: looks now, or as soon as the clock has settled
    void stop();
    void look();
    void expect(DateTime end);  // one that has passed is let be

private:
    Procedure<> look_;
    const Ref<IScheduler> scheduler_ = SchedulerFactory::makeScheduler();
    Ref<Registration> clockReg_;
};

}  // namespace Kelmar::inline Hoardkeep
