#pragma once

#include "platform/notifications/i_notification_manager.h"

namespace platform {

// Stands in for a phone's notifications. The file notifications.json in the data folder stores them, and says
// what the player allows. It is read at the program's start:
//
//   {"permission": "granted",
//    "answer": "never",  // to the next request for permission: "granted", "denied" or "never"
//    "token": "<32 hex digits>",  // empty: pushes don't reach this device
//    "channels": [{"id": "default", "name": "General", "importance": 0}],  // 0: switched off by the player
//    "notifications": [{"id": 1001, "channel": "default", "title": "…", "text": "…",
//                       "fireTime": 1767225600000}]}
//
// Notifications that fall due while the program runs are shown on the desktop. Those that fell due while it
// was closed count as delivered in time.
class DeviceNotifications final : public INotificationManager {
 public:
  // `tapped` is the notification whose tap has started the program, or 0. `program` shows notifications that
  // fall due.
  explicit DeviceNotifications(const std::filesystem::path& folder, int32_t tapped = 0,
                               std::string program = "notify-send");
  ~DeviceNotifications() override;

  void Listen(Listener onSent) override;
  int32_t Schedule(AndroidNotification notification) override;
  void CancelPending(int32_t id) override;
  void CancelAllPending() override;
  void CancelAllShown() override;
  NotificationStatus Check(int32_t id) override;
  int64_t PopDeliveryTime(int32_t id) override;
  std::optional<AndroidNotification> TakeLaunchNotification() override;
  std::vector<NotificationChannel> Channels() override;
  void RegisterChannel(const NotificationChannel& channel) override;
  void DeleteChannel(const std::string& id) override;
  bool IsPermitted() override;
  core::Task<PermissionAnswer> RequestPermission() override;
  void ShowSettings(const std::string& channel = {}) override;
  core::Task<std::string> UpdateDeviceToken() override;

  struct Kept : AndroidNotification {
    bool IsShown = false;
    bool Repeats() const { return RepeatInterval > 0; }
    bool IsPending() const { return Repeats() || (!IsShown && DeliveryTime < 0); }
    void Deliver(int64_t time, int64_t now);
  };

 private:
  void Read();
  void Save() const;
  bool Shows(const Kept& notification) const;
  Kept* Find(int32_t id);
  void Cancel(const std::function<bool(const Kept&)>& isMeant);
  void Tap(int32_t id);
  void DeliverWhenDue();  // on a thread of its own

  const std::filesystem::path _file;
  const std::string _program;

  std::mutex _mutex;  // guards the members below
  std::condition_variable _changed;
  bool _isEnding = false;
  Listener _onSent;
  std::string _permission = "denied", _answer = "granted", _token;
  std::vector<NotificationChannel> _channels;
  std::vector<Kept> _notifications;
  std::optional<AndroidNotification> _launching;
  std::thread _thread;
};

}  // namespace platform
