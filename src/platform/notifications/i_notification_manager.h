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
  // A local file, or empty. Where the picture is shown large, the members in the next line are shown with it.
  std::string Picture;
  std::string PictureIcon, PictureTitle, PictureDescription, PictureSummary;
  bool ShowPictureWhenCollapsed = false;
  std::string Color;    // "RRGGBBAA", or none
  int32_t Number = -1;  // how much it adds to the count on the app's icon
  int64_t FireTime = -1, DeliveryTime = -1;
  int64_t RepeatInterval = -1;  // how long after each delivery it comes again
  int64_t Timestamp = -1;       // shown in place of the fire time
  bool UsesStopwatch = false;   // shows the time since Timestamp
  bool ShouldAutoCancel = false;
  bool ShowInForeground = true;  // while the program runs, too
  std::string Group, SortKey;    // notifications of a group are shown together, by SortKey
  bool GroupSummary = false;     // represents its group
  GroupAlertBehaviours GroupAlertBehaviour = GroupAlertBehaviours::GroupAlertAll;
  std::string IntentData;  // the game's own data, returned with the notification
};

enum class PermissionAnswer { Granted, Denied, DeniedForever };

// The device's own notifications: they outlast the program, and fire while it is closed. One object serves
// every OrvanePlatform that the program builds, one after the other.
class INotificationManager {
 public:
  using Listener = std::function<void(const AndroidNotification&)>;

  virtual ~INotificationManager() = default;

  // Sets who is called for each notification that is delivered while the program runs, on a thread of the
  // device. Replaces the former listener. Null: nobody listens.
  virtual void Listen(Listener onSent) = 0;

  virtual int32_t Schedule(AndroidNotification notification) = 0;  // returns its id
  virtual void CancelPending(int32_t id) = 0;
  virtual void CancelAllPending() = 0;
  virtual void CancelAllShown() = 0;
  virtual NotificationStatus Check(int32_t id) = 0;
  virtual int64_t PopDeliveryTime(int32_t id) = 0;  // the second call gives -1
  // Returns the notification whose tap started the program. Later calls return nullopt.
  virtual std::optional<AndroidNotification> TakeLaunchNotification() = 0;

  virtual std::vector<NotificationChannel> Channels() = 0;
  // If the device knows the channel already, the player's choices for it stay.
  virtual void RegisterChannel(const NotificationChannel& channel) = 0;
  virtual void DeleteChannel(const std::string& id) = 0;

  virtual bool IsPermitted() = 0;
  virtual core::Task<PermissionAnswer> RequestPermission() = 0;
  virtual void ShowSettings(const std::string& channel = {}) = 0;  // of one channel, or of them all
  // Returns the token by which pushes reach this device, or an empty string if they can't.
  virtual core::Task<std::string> UpdateDeviceToken() = 0;
};

}  // namespace platform
