/*
 * Fills in a notification step by step and checks it at the end. Create makes the builder with
 * both texts, the With methods each set their part and return the same builder for chaining, and
 * Build either reports the first rule that is broken or hands out the notification. The setters
 * check nothing, so their order doesn't matter. Builder and result share one object through a
 * shared pointer.
 */
#include "platform/notifications/notification.h"

#include "engine/core/utf8.h"

namespace platform {

NotificationBuilder NotificationBuilder::Create(std::string title, std::string description) {
  NotificationBuilder builder;
  builder._notification->Title = std::move(title);
  builder._notification->Description = std::move(description);
  return builder;
}

// The flag records that a date was given, as FireTime alone doesn't show whether it was set.
NotificationBuilder& NotificationBuilder::WithDateTimeTrigger(core::DateTime date) {
  _notification->FireTime = date;
  _hasTrigger = true;
  return *this;
}
NotificationBuilder& NotificationBuilder::WithCustomChannel(std::string channelId) {
  _notification->ChannelId = std::move(channelId);
  return *this;
}
NotificationBuilder& NotificationBuilder::WithCampaign(std::string campaignId) {
  _notification->CampaignId = std::move(campaignId);
  return *this;
}
// Sets both together, so a call without a colour also resets one that was given earlier.
NotificationBuilder& NotificationBuilder::WithAppIcon(std::string iconId, core::Color color) {
  _notification->AppIconId = std::move(iconId);
  _notification->Color = color;
  return *this;
}
NotificationBuilder& NotificationBuilder::WithAdditionalIcon(std::string iconId) {
  _notification->AdditionalIconId = std::move(iconId);
  return *this;
}
NotificationBuilder& NotificationBuilder::WithStyle(NotificationStyle style) {
  _notification->Style = style;
  return *this;
}
NotificationBuilder& NotificationBuilder::WithImageURL(std::string url, NotificationImageFallback fallback) {
  _notification->ImageURL = std::move(url);
  _notification->ImageFallback = fallback;
  return *this;
}
NotificationBuilder& NotificationBuilder::WithCustomId(std::string customId) {
  _notification->CustomId = std::move(customId);
  return *this;
}

// The checks run in a fixed order, and the first that fails decides the error: a title that is too
// long is reported before an empty description.
Result<std::shared_ptr<Notification>> NotificationBuilder::Build() const {
  using Built = Result<std::shared_ptr<Notification>>;
  const Notification& made = *_notification;
  // The limit itself is still allowed. For a title, 25 trophies make 50 units and pass, while 26
  // make 52 and fail.
  const auto isTooLong = [](const std::string& text, size_t most) {
    return core::utf8::Utf16Length(text) > most;
  };
  const auto tooLong = [](const std::string& what, size_t most) {
    return Built::Error(
        core::Argument(what + " exceeded the maximum size of " + std::to_string(most) + " characters."));
  };
  if (isTooLong(made.Title, MaxTitleSize)) return tooLong("Title", MaxTitleSize);
  if (isTooLong(made.Description, MaxDescriptionSize)) return tooLong("Description", MaxDescriptionSize);
  if (made.Title.empty()) return Built::Error(core::Argument("Title cannot be null or empty."));
  if (made.Description.empty()) return Built::Error(core::Argument("Description cannot be null or empty."));
  if (!_hasTrigger)
    return Built::Error(core::InvalidOperation("Cannot create notification without a trigger"));
  // Applies one way only: BigPictureStyle without a picture is accepted.
  if (!made.ImageURL.empty() && made.Style != NotificationStyle::BigPictureStyle)
    return Built::Error(core::Argument("Style must be BigPictureStyle when ImageURL is provided."));
  // Hands out the builder's own object, not a copy, so calling a With method later changes the
  // notification already built.
  return _notification;
}

}  // namespace platform
