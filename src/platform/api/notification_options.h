/*
 * Holds the settings for notifications: the channels with their importance, lights, vibration and
 * lock screen visibility, and the switches for push messages and analytics. These are plain values
 * with defaults, so a caller sets only what should differ.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace platform {

// Low = 2 leaves 1 unused, which makes Default 3 and High 4.
ENUM(NotificationImportance, int32_t, None, Low = 2, Default, High)
ENUM(LockScreenVisibility, int32_t, Secret = -1, Private, Public)

struct NotificationChannel {
  std::string Id, Name, Description, Group;
  // The member has the same name as its type, so the type needs the platform:: prefix here and in
  // Enabled.
  platform::NotificationImportance NotificationImportance = platform::NotificationImportance::Default;
  bool CanBypassDnd = false;
  bool CanShowBadge = true;
  bool EnableLights = false;
  bool EnableVibration = true;
  std::vector<int64_t> VibrationPattern;
  platform::LockScreenVisibility LockScreenVisibility = platform::LockScreenVisibility::Public;

  bool Enabled() const { return NotificationImportance != platform::NotificationImportance::None; }
};

// Which notification events are reported to analytics.
struct NotificationCenterAnalyticsOptions {
  bool PermissionStatus = true;
  bool ChannelsStatus = true;
  bool NotificationScheduled = true;
  bool NotificationCanceled = true;
  bool NotificationOpened = true;
  bool NotificationDelivered = true;
};

struct NotificationCenterOptions {
  bool UsePushNotifications = false;
  std::vector<NotificationChannel> ChannelData;
  bool SendNotificationAnalytics = true;
  NotificationCenterAnalyticsOptions AnalyticsOptions;
};

}  // namespace platform
