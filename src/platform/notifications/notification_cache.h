#pragma once

#include "engine/core/ordered_map.h"
#include "platform/api/i_platform_logger.h"
#include "platform/modules/file_persistency.h"
#include "platform/notifications/notification.h"

namespace platform {

struct ScheduledNotification {
  core::DateTime fireDate;
  std::string channelId, campaignId, customId;
};

// Notifications that the game has scheduled, also in earlier runs, and hasn't seen delivered or cancelled
// yet. Their keys are the device's ids.
class NotificationCache {
 public:
  using Notifications = core::OrderedMap<std::string, ScheduledNotification>;

  NotificationCache(FilePersistency file, std::shared_ptr<IPlatformLogger> logger);

  // Call Save after each change, or it is lost when the program ends.
  Notifications ScheduledNotifications;
  void Save() const;
  void Clear();

  std::vector<std::string> GetExpiredNotifications() const;  // whose time has come

 private:
  const FilePersistency _file;
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
