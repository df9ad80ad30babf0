#pragma once

#include "platform/api/identification.h"
#include "platform/api/tracking_transparency.h"
#include "platform/notifications/android_native_bridge.h"
#include "platform/notifications/notification_analytics.h"
#include "platform/notifications/notification_cache.h"
#include "platform/notifications/notification_images.h"

namespace platform {

class AuthenticationGate;
class PlatformAccountManager;

// Reminds players of the game, also while it is closed. Players must have allowed it:
//
//   center->RequestAuthorization();
//   center->PreloadRemoteImageURLs({url});              // scheduling never waits for pictures
//   center->ScheduleLocalNotifications(notifications);  // made by NotificationBuilder
//
// At the next start, the center reports which notifications have arrived. It also lets the platform push
// notifications to the device. Main thread.
class NotificationCenter final : public core::Object {
 public:
  using Ids = std::vector<std::string>;
  using Notifications = NotificationAnalytics::Notifications;

  struct Services {
    std::shared_ptr<INotificationManager> Device;
    std::shared_ptr<IAnalytics> Analytics;
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<PlatformAccountManager> Accounts;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<const DeviceRecord> DeviceInfo;
    std::shared_ptr<ITrackingTransparency> TrackingTransparency;
    std::shared_ptr<IPlatformLogger> Logger;
  };
  NotificationCenter(Services services, NotificationCenterOptions options);
  void Initialize();
  void Dispose() { _bridge->Dispose(); }

  core::Event<const NotificationData&> NotificationReceived;  // while the game runs
  core::Event<platform::AuthorizationStatus> AuthorizationChanged;

  // The notification whose tap has started the program. Empty after the game has restarted inside the
  // program.
  const std::optional<NotificationData>& LastInteractedNotification() const { return _opened; }

  platform::AuthorizationStatus AuthorizationStatus() const { return _bridge->AuthorizationStatus(); }
  void RequestAuthorization();
  void OpenSettings() const { _bridge->OpenNotificationSettings(); }

  // These schedule all notifications or none.
  Result<std::string> ScheduleLocalNotification(const std::shared_ptr<Notification>& notification);
  Result<Ids> ScheduleLocalNotifications(const Notifications& notifications);
  void CancelAllScheduledNotifications();
  Result<> CancelScheduledNotification(const std::string& id);
  Result<> CancelScheduledNotifications(const Ids& ids);
  void ClearNotificationsFromStatusBar() const { _bridge->ClearNotificationsFromStatusBar(); }

  std::vector<core::Task<Result<std::string>>> PreloadRemoteImageURLs(const std::vector<std::string>& urls);
  void ClearCachedImages() const { _images->ClearCachedImages(); }

  const NotificationCenterOptions Options;

 private:
  core::Task<> AskForPermission();
  core::Task<> RegisterForPushes();
  void OnReceived(const NotificationData& notification);
  void ReportOpened();
  void ReportExpired();
  Result<Ids> Schedule(const Notifications& notifications);
  Result<> FindPicture(Notification& notification) const;
  Result<> Cancel(const Ids& ids);

  const Services _services;
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<const AuthenticationGate> _gate;
  const std::shared_ptr<NotificationImages> _images;
  const NotificationAnalytics _analytics;
  const std::shared_ptr<AndroidNativeBridge> _bridge;
  NotificationCache _cache;
  std::optional<NotificationData> _opened;
};

}  // namespace platform
