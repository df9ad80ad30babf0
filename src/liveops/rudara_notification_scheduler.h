#pragma once

#include "engine/core/date_time.h"
#include "engine/core/event.h"

namespace platform {
class NotificationCenter;
}

namespace liveops {

struct RudaraLocalNotification {
  std::string AnalyticsId, Title, Message;
  core::DateTime FireUtcDate;
  std::string PictureUrl;  // empty: none
};

// Keeps the device's notifications up to date. While the player is in the game, only reminders to come back
// after some days are scheduled. Notifications about events in the game are added as soon as the game is
// hidden or closed.
class RudaraNotificationScheduler final : public core::Object {
 public:
  using Notifications = std::vector<RudaraLocalNotification>;

  struct Sources {  // called each time notifications are scheduled
    std::function<Notifications()> LocalNotifications;
    std::function<Notifications()> RetentionNotifications;  // only their texts and pictures are used
    std::function<std::vector<std::string>()> ImageUrls;
    // Receives the local notifications that are cancelled because the player comes back first.
    std::function<void(const Notifications&)> UnfiredCancelled;
  };
  RudaraNotificationScheduler(std::shared_ptr<platform::NotificationCenter> center, Sources sources);

  // Schedules these in place of all others. From now on they also replace Sources::LocalNotifications.
  void ScheduleNow(Notifications notifications);

  // Shortens a text for devices: if it is too long, it ends in "…".
  static std::string Fit(const std::string& text, size_t maxLength);

 private:
  void OnPauseChanged(bool isPaused);
  void OnQuitting();
  void Reschedule(bool isInBackground);
  void Welcome();
  Notifications PickRetentionNotifications() const;
  void Schedule(const Notifications& notifications) const;

  const std::shared_ptr<platform::NotificationCenter> _center;
  const Sources _sources;
  bool _isScheduledForBackground = false;
  Notifications _backgroundLocals;  // the local ones that are scheduled at present
  std::optional<Notifications> _localOverride;
};

}  // namespace liveops
