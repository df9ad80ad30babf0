/*
 * Keeps the scheduled notifications in memory and mirrors them to a file, so that a later run can
 * still tell which ones have come due. The constructor reads the file once. After that, callers
 * change the map directly and write it back with Save, while Clear empties the map and deletes the
 * file.
 */
#include "platform/notifications/notification_cache.h"

FIELDS(platform::ScheduledNotification, {"fireDate", &R::fireDate}, {"channelId", &R::channelId},
       {"campaignId", &R::campaignId}, {"customId", &R::customId})

namespace platform {

NotificationCache::NotificationCache(FilePersistency file, std::shared_ptr<IPlatformLogger> logger)
    : _file(std::move(file)), _logger(std::move(logger)) {
  try {
    ScheduledNotifications = _file.Read<Notifications>().value_or(Notifications());
  } catch (const core::Error& error) {
    _logger->LogWarning(error,
                        "Failed to read cached notifications; corrupted data discarded and cache reset.");
  }
}

void NotificationCache::Save() const try {
  _file.Write(ScheduledNotifications);
} catch (const core::InvalidOperation& error) {
  _logger->LogError(
      error,
      "Failed to save scheduled notifications cache due to IO error; scheduled-notification analytics "
      "may be lost.");
}

void NotificationCache::Clear() {
  ScheduledNotifications.clear();
  _file.Delete();
}

// A notification due at this very moment counts as expired. The entries stay in the map until the
// caller erases them.
std::vector<std::string> NotificationCache::GetExpiredNotifications() const {
  std::vector<std::string> expired;
  for (const auto& [id, notification] : ScheduledNotifications)
    if (notification.fireDate.ToUtc() <= core::DateTime::Now()) expired.push_back(id);
  return expired;
}

}  // namespace platform
