#pragma once

#include "engine/core/event.h"
#include "platform/api/device_record.h"
#include "platform/api/i_platform_logger.h"
#include "platform/notifications/i_notification_manager.h"

namespace platform {

// Translates between the notification center and the device, whose records, ids and threads differ. Main
// thread.
class AndroidNativeBridge final : public core::Object {
 public:
  // Adds and deletes the device's channels so that they match `channels`.
  AndroidNativeBridge(std::shared_ptr<INotificationManager> device,
                      std::shared_ptr<const DeviceRecord> deviceInfo, std::shared_ptr<IPlatformLogger> logger,
                      const std::vector<NotificationChannel>& channels);
  void Dispose() { _device->Listen(nullptr); }

  core::Event<const NotificationData&> NotificationReceived;  // delivered while the game runs

  std::vector<NotificationChannel> Channels() const { return _device->Channels(); }
  platform::AuthorizationStatus AuthorizationStatus() const;
  core::Task<PermissionAnswer> RequestAuthorization() const { return _device->RequestPermission(); }
  core::Task<std::string> RefreshToken() const { return _device->UpdateDeviceToken(); }
  void OpenNotificationSettings() const { _device->ShowSettings(); }

  std::string ScheduleLocalNotification(const Notification& notification) const;  // returns its id
  Result<> CancelScheduledNotification(const std::string& id) const;
  void CancelAllScheduledNotifications() const { _device->CancelAllPending(); }
  void ClearNotificationsFromStatusBar() const { _device->CancelAllShown(); }
  NotificationStatus CheckNotificationStatus(const std::string& id) const;
  std::optional<core::DateTime> PopNotificationDeliveryTime(const std::string& id) const;
  std::optional<NotificationData> TakeLaunchingNotification() const;

 private:
  const std::shared_ptr<INotificationManager> _device;
  const std::shared_ptr<const DeviceRecord> _deviceInfo;
};

}  // namespace platform
