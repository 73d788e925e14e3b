#pragma once

#include <string>
#include <vector>

#include "core/date_time.h"
#include "core/process_wide.h"
#include "core/service.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

// The device's own notifications, which it shows while the game is closed. This one only keeps a list of them.
class INotification : public Object {
public:
    struct Notification {
        std::string title, text;
        DateTime time;
        TimeSpan repeatInterval;  // none: it comes once
    };

    virtual Ref<Future<bool>> requestPermission() { return Future<>::success(true); }
    virtual void cancelAllNotification() { waiting.clear(); }
    virtual void sendNotification(const std::string& title, const std::string& text, TimeSpan delay) {
        waiting.push_back({title, text, WallClock::now() + delay, {}});
    }
    virtual void sendRepeatNotification(const std::string& title, const std::string& text, TimeSpan repeatInterval) {
        waiting.push_back({title, text, WallClock::now() + repeatInterval, repeatInterval});
    }

    std::vector<Notification> waiting;
};

// Reminds the player to come back. Each absence is prepared for once, however often the game is paused in it.
class TorqNotificationManager final : public Object {
public:
    struct Reminder {
        std::string title, text;
        TimeSpan delay;
    };

    static const Ref<TorqNotificationManager>& instance() { return singleton<TorqNotificationManager>(); }

    Ref<Future<bool>> requestPermission();
    void cancelAllNotifications();
    void scheduleOfflineNotification(const std::vector<Reminder>& notifications);
    void scheduleDebugOfflineNotification();  // a single one, in a minute

private:
    bool isScheduledOfflineNoti_ = false;
};

}  // namespace Kelmar
