#pragma once

#include "platform/api/analytics.h"
#include "platform/api/notification_options.h"
#include "platform/notifications/notification.h"

namespace platform {

// Reports what becomes of notifications, as far as the options allow it.
class NotificationAnalytics {
 public:
  using Ids = std::vector<std::string>;
  using Notifications = std::vector<std::shared_ptr<platform::Notification>>;

  // The key of a preference, which is 1 if the player has refused permission for good.
  static constexpr const char* DontAskAgain = "Orvane.Platform.Notifications.DontAskAgain";

  NotificationAnalytics(std::shared_ptr<IAnalytics> analytics, const NotificationCenterOptions& options);

  void PermissionStatus(AuthorizationStatus status) const;
  void ChannelStatus(const std::vector<NotificationChannel>& channels) const;
  void NotificationCanceled(const std::string& id) const;
  void BulkNotificationsCanceled(const Ids& ids) const;
  void NotificationScheduled(const std::string& id, const Notification& notification) const;
  // `ids` and `notifications` are in the same order.
  void BulkNotificationsScheduled(const Ids& ids, const Notifications& notifications) const;
  // `background`: while the game was closed.
  void NotificationDelivered(const NotificationData& notification, core::DateTime delivered,
                             bool background) const;
  void NotificationOpened(const NotificationData& notification, core::DateTime delivered,
                          bool background) const;
  // For a notification about which the device's records contradict each other.
  void NotificationDeliveredAbnormally(const NotificationData& notification, NotificationStatus status,
                                       std::optional<core::DateTime> delivered) const;
  void TokenRetrievalFailed() const;

 private:
  void Send(const char* event, const IAnalytics::Parameters& parameters) const;

  const std::shared_ptr<IAnalytics> _analytics;
  const NotificationCenterAnalyticsOptions _reports;
};

}  // namespace platform
