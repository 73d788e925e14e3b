#pragma once

#include <string>
#include <vector>

#include "core/date_time.h"
#include "core/process_wide.h"
#include "core/service.h"
#include "core/vectors.h"
#include "futures/future.h"

namespace Kelmar {

using namespace TorqEngine;

// The device's own service for what it shows while the game is closed, as it is called. This one only keeps a list.
class IDeviceNotifications : public Object {
public:
    struct Channel {
        std::string id, name, description;
    };
    struct Notification {
        std::string title, text;
        DateTime fireTime;
        TimeSpan repeatInterval{};  // none: it comes once
        std::string smallIcon{}, largeIcon{};
        Colour colour{};
    };
    virtual void registerChannel(const Channel& channel) { channels.push_back(channel); }
    virtual void send(const Notification& notification, const std::string& /*channelId*/) {
        waiting.push_back(notification);
    }
    virtual void cancelAll() { waiting.clear(); }

    std::vector<Channel> channels;
    std::vector<Notification> waiting;
};

// Notifications as the game sends them. Until a real service is installed they are only logged.
class INotification : public Object {
public:
    virtual Ref<Future<bool>> requestPermission() { return Future<>::success(true); }
    virtual void cancelAllNotification() {}
    virtual void sendNotification(const std::string& title, const std::string& text, TimeSpan delay);
    virtual void sendRepeatNotification(const std::string& title, const std::string& text, TimeSpan repeatInterval);
};

// Sends them on a channel of the game's own, which the player may silence in the device's settings.
class AndroidNotificationManager final : public INotification {
public:
    static constexpr char NOTIFICATION_CHANNEL[] = "Hoardkeep_Android";

    AndroidNotificationManager();
    void cancelAllNotification() override;
    void sendNotification(const std::string& title, const std::string& text, TimeSpan delay) override;
    void sendRepeatNotification(const std::string& title, const std::string& text, TimeSpan repeatInterval) override;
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
