#pragma once

#include "core/date_time.h"

namespace Kelmar::inline Hoardkeep {

using namespace TorqEngine;

// Something that runs for a while, by the corrected clock. Once begun it runs until its end, whatever its start says: a
// clock that goes back finishes nothing. Its owner looks at it at each answer of the server, and lets what seems to
// begin later begin now (`SynchronizedTime::notInFuture`). What is planned ahead asks `SynchronizedTime::isBetween`.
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

}  // namespace Kelmar::inline Hoardkeep
