/*
 * Brings the game's reminders to the device: `TorqNotificationManager` decides whether an absence
 * still needs them and passes them to the `INotification` service, which logs them or, in the
 * Android class, sends them on to `IDeviceNotifications`. Scheduling sets
 * `isScheduledOfflineNoti_` and cancelling clears it, so there has to be a cancel between two
 * absences for the second to get its reminders.
 */
#include "online/notifications.h"

#include "engine/log.h"

namespace Kelmar {

using engine::Log;

void INotification::sendNotification(const std::string& title, const std::string& text, TimeSpan delay) {
    Log::info("Schedule one-time Notification after " + delay.toString() + " - " + title + ": " + text);
}

void INotification::sendRepeatNotification(const std::string& title, const std::string& text, TimeSpan repeatInterval) {
    Log::info("Schedule " + repeatInterval.toString() + " Notification - " + title + ": " + text);
}

// Registered on construction, before anything can be sent on it: newer Android versions don't show
// what comes on an unknown channel.
AndroidNotificationManager::AndroidNotificationManager() {
    Service<IDeviceNotifications>::get().registerChannel(
        {NOTIFICATION_CHANNEL, "Idle Notification", "Return to Hoardkeep"});
}

void AndroidNotificationManager::cancelAllNotification() { Service<IDeviceNotifications>::get().cancelAll(); }

// The delay becomes a fixed moment by the device's clock. No interval is given, so it comes once.
void AndroidNotificationManager::sendNotification(const std::string& title, const std::string& text, TimeSpan delay) {
    constexpr Colour blue{0.1712353f, 0.4628631f, 0.9811321f, 1};
    Service<IDeviceNotifications>::get().send({.title = title,
                                               .text = text,
                                               .fireTime = WallClock::now() + delay,
                                               .smallIcon = "small",
                                               .largeIcon = "large",
                                               .colour = blue},
                                              NOTIFICATION_CHANNEL);
}

void AndroidNotificationManager::sendRepeatNotification(const std::string& title, const std::string& text,
                                                        TimeSpan repeatInterval) {
    // The first one comes after a whole interval, not at once: with one day, tomorrow at this
    // hour.
    Service<IDeviceNotifications>::get().send(
        {.title = title, .text = text, .fireTime = WallClock::now() + repeatInterval, .repeatInterval = repeatInterval},
        NOTIFICATION_CHANNEL);
}

Ref<Future<bool>> TorqNotificationManager::requestPermission() {
    return Service<INotification>::get().requestPermission();
}

void TorqNotificationManager::cancelAllNotifications() {
    isScheduledOfflineNoti_ = false;
    Service<INotification>::get().cancelAllNotification();
}

void TorqNotificationManager::scheduleOfflineNotification(const std::vector<Reminder>& notifications) {
    // Tests and sets the flag in one step. An empty list sets it too, and later lists are then
    // ignored until the next cancel.
    if (std::exchange(isScheduledOfflineNoti_, true)) return;
    for (const auto& [title, text, delay] : notifications)
        Service<INotification>::get().sendNotification(title, text, delay);
}

void TorqNotificationManager::scheduleDebugOfflineNotification() {
    // Asked here as well, so that the log doesn't announce a test that would be ignored. The test
    // takes the place of the real reminders until the next cancel.
    if (isScheduledOfflineNoti_) return;
    Log::info("Debug Notification Scheduled in 1 minute");
    scheduleOfflineNotification(
        {{"Test - Offline Notification Title", "1 minute Offline Notification Test", TimeSpan::fromMinutes(1)}});
}

}  // namespace Kelmar
