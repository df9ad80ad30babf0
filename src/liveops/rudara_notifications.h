#pragma once

#include "liveops/rudara_notification_scheduler.h"
#include "ui/framework/client_services.h"

namespace liveops {

// Reminds players of their bags, quests and everything else that waits or ends, as far as operators allow it
// in their setting "Notification". Returns null on devices without notifications.
std::shared_ptr<RudaraNotificationScheduler> CreateNotifications(const ui::Services& services);

}  // namespace liveops
