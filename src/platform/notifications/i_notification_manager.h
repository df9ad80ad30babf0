#pragma once

#include "engine/core/task.h"
#include "platform/api/notification_options.h"
#include "platform/notifications/notification.h"

namespace platform {

// Which of a group's notifications make a sound.
ENUM(GroupAlertBehaviours, int32_t, GroupAlertAll, GroupAlertSummary, GroupAlertChildren)

// A notification as the device's system knows it. Times are milliseconds since 1970, -1 for none.
struct AndroidNotification {
  int32_t Id = -1;  // the system gives it
  std::string Channel, Title, Text;
  NotificationStyle Style = NotificationStyle::None;
  std::string SmallIcon, LargeIcon;
  std::string Picture;  // a local file, or none; what follows stands with it once it is shown large
  std::string PictureIcon, PictureTitle, PictureDescription, PictureSummary;
  bool ShowPictureWhenCollapsed = false;
  std::string Color;    // "RRGGBBAA", or none
  int32_t Number = -1;  // how many the icon counts for it
  int64_t FireTime = -1, DeliveryTime = -1;
  int64_t RepeatInterval = -1;  // how long after each delivery it comes again
  int64_t Timestamp = -1;       // shown in place of the fire time
  bool UsesStopwatch = false;   // the time since then is shown
  bool ShouldAutoCancel = false;
  bool ShowInForeground = true;  // while the program runs, too
  std::string Group, SortKey;    // shown together, in this order
  bool GroupSummary = false;     // the one that speaks for its group
  GroupAlertBehaviours GroupAlertBehaviour = GroupAlertBehaviours::GroupAlertAll;
  std::string IntentData;  // comes back with it
};

enum class PermissionAnswer { Granted, Denied, DeniedForever };

// The device's own notifications: they outlast the program, and fire while it is closed. One device serves all
// platforms that the program builds one after the other.
class INotificationManager {
 public:
  using Listener = std::function<void(const AndroidNotification&)>;

  virtual ~INotificationManager() = default;

  // Hears of each that is delivered while the program runs, on a thread of the device. It takes the place of the one
  // before; null: nobody listens.
  virtual void Listen(Listener onSent) = 0;

  virtual int32_t Schedule(AndroidNotification notification) = 0;  // its id
  virtual void CancelPending(int32_t id) = 0;
  virtual void CancelAllPending() = 0;
  virtual void CancelAllShown() = 0;
  virtual NotificationStatus Check(int32_t id) = 0;
  virtual int64_t PopDeliveryTime(int32_t id) = 0;                 // the second call gives -1
  virtual std::optional<AndroidNotification> TakeLaunching() = 0;  // whose tap started the program: told once

  virtual std::vector<NotificationChannel> Channels() = 0;
  virtual void RegisterChannel(
      const NotificationChannel& channel) = 0;  // a known one keeps what the player chose
  virtual void DeleteChannel(const std::string& id) = 0;

  virtual bool IsPermitted() = 0;
  virtual core::Task<PermissionAnswer> RequestPermission() = 0;
  virtual void ShowSettings(const std::string& channel = {}) = 0;  // of one channel, or of them all
  virtual core::Task<std::string>
  UpdateDeviceToken() = 0;  // by which pushes reach this device; empty: none do
};

}  // namespace platform
