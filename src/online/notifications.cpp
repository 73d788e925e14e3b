#include "online/notifications.h"

#include "engine/log.h"

namespace Kelmar {

Ref<Future<bool>> TorqNotificationManager::requestPermission() {
    return Service<INotification>::get().requestPermission();
}

void TorqNotificationManager::cancelAllNotifications() {
    isScheduledOfflineNoti_ = false;
    Service<INotification>::get().cancelAllNotification();
}

void TorqNotificationManager::scheduleOfflineNotification(const std::vector<Reminder>& notifications) {
    if (std::exchange(isScheduledOfflineNoti_, true)) return;
    for (const auto& [title, text, delay] : notifications)
        Service<INotification>::get().sendNotification(title, text, delay);
}

void TorqNotificationManager::scheduleDebugOfflineNotification() {
    if (isScheduledOfflineNoti_) return;
    engine::Log::info("Debug Notification Scheduled in 1 minute");
    scheduleOfflineNotification(
        {{"Test - Offline Notification Title", "1 minute Offline Notification Test", TimeSpan::fromMinutes(1)}});
}

}  // namespace Kelmar
