#pragma once

#include "engine/core/color.h"
#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "platform/api/result.h"

namespace platform {

ENUM(NotificationStyle, int32_t, None, BigPictureStyle, BigTextStyle)
ENUM(NotificationImageFallback, int32_t, DoNotShow,
     ShowWithoutImage)  // what to do while the picture isn't on this device
ENUM(NotificationSource, int32_t, Unknown, Local, Remote)
ENUM(NotificationStatus, int32_t, Unavailable = -1, Unknown, Scheduled, Delivered)
ENUM(AuthorizationStatus, int32_t, NotDetermined, Denied, Authorized)

// A message for the player that the device shows later, even while the game is closed. Texts may be empty
// unless NotificationBuilder says otherwise.
struct Notification {
  std::string Title, Description;
  core::Color Color{0, 0, 0, 0};
  std::string ChannelId;  // empty: the first one
  core::DateTime FireTime;
  std::string CampaignId, CustomId;  // for analytics
  std::string AppIconId, AdditionalIconId;
  NotificationStyle Style = NotificationStyle::None;
  std::string ImageURL;  // scheduling replaces it with the path of a local file
  NotificationImageFallback ImageFallback = NotificationImageFallback::DoNotShow;
};

// A notification that the device has delivered, or that the player has opened.
struct NotificationData {
  std::string Id, ChannelId, Title, Description;
  std::string CampaignId, CustomId;
  NotificationSource Source = NotificationSource::Unknown;
  core::DateTime FireDate;
  std::optional<core::DateTime> DeliveryDate;
};

// Makes notifications that any device takes:
//
//   const auto ready =
//       NotificationBuilder::Create("Your bag is open", "Come and see").WithDateTimeTrigger(date).Build();
//   if (ready.IsSuccessful()) center->ScheduleLocalNotification(ready.Value());
//
// Scheduling writes the channel and the picture's file into the very same notification.
class NotificationBuilder {
 public:
  static constexpr size_t MaxTitleSize = 50, MaxDescriptionSize = 150;  // in UTF-16 units: 🏆 counts 2

  static NotificationBuilder Create(std::string title, std::string description);

  NotificationBuilder& WithDateTimeTrigger(core::DateTime date);  // always needed
  NotificationBuilder& WithCustomChannel(std::string channelId);
  NotificationBuilder& WithCampaign(std::string campaignId);
  NotificationBuilder& WithAppIcon(std::string iconId, core::Color color = {0, 0, 0, 0});
  NotificationBuilder& WithAdditionalIcon(std::string iconId);
  NotificationBuilder& WithStyle(NotificationStyle style);
  NotificationBuilder& WithImageURL(std::string url,
                                    NotificationImageFallback fallback);  // needs BigPictureStyle
  NotificationBuilder& WithCustomId(std::string customId);

  Result<std::shared_ptr<Notification>> Build() const;

 private:
  NotificationBuilder() = default;

  const std::shared_ptr<Notification> _notification = std::make_shared<Notification>();
  bool _hasTrigger = false;
};

}  // namespace platform
