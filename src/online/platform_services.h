#pragma once

#include <string>

#include "core/date_time.h"
#include "core/service.h"

namespace Kelmar {

using namespace TorqEngine;

// Reminders that the device shows while the game is closed.
class INotifications : public Object {
public:
    virtual void schedule(const std::string& /*title*/, const std::string& /*text*/, TimeSpan /*delay*/) {}
    virtual void scheduleDebug() {}  // a single one, soon
    virtual void cancelAll() {}
};

}  // namespace Kelmar
