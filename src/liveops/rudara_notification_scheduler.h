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

// Keeps the device's notifications in line with where the player is. While he plays, only those wait that call him back
// after days; as soon as the game is hidden or closed, also those about what happens in it meanwhile.
class RudaraNotificationScheduler final : public core::Object {
 public:
  using Notifications = std::vector<RudaraLocalNotification>;

  struct Sources {  // asked each time
    std::function<Notifications()> LocalNotifications;
    std::function<Notifications()> RetentionNotifications;  // only their words and pictures count
    std::function<std::vector<std::string>()> ImageUrls;
    std::function<void(const Notifications&)> UnfiredCancelled;  // local ones: he came back before their time
  };
  RudaraNotificationScheduler(std::shared_ptr<platform::NotificationCenter> center, Sources sources);

  // These and no others, also each time that the game is hidden from now on.
  void ScheduleNow(Notifications notifications);

  // As devices take them: what is too long ends in "…".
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
  Notifications _backgroundLocals;  // that wait now
  std::optional<Notifications> _localOverride;
};

}  // namespace liveops
