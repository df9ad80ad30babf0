#pragma once

#include "liveops/rudara_notification_scheduler.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Reminds the player of his bags, his quests and whatever else waits or ends, as far as operators want it: their setting
// "Notification". Null on a device without notifications.
std::shared_ptr<RudaraNotificationScheduler> CreateNotifications(const ui::Services& services);

}  // namespace liveops
