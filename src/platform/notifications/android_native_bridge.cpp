/*
 * Translates the game's notifications into the device's records and back. Scheduling packs the
 * campaign, custom id and source into the intent data as JSON, and Describe unpacks them when a
 * notification is delivered or has launched the game. The device numbers its notifications, while
 * callers hold those numbers as text, so the methods that take an id parse it first. Deliveries
 * are posted to the dispatch queue before the NotificationReceived event is raised.
 */
#include "platform/notifications/android_native_bridge.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/json.h"
#include "engine/core/ref.h"
#include "engine/core/text.h"

namespace platform {

// Returns the data that comes back with a notification when it is delivered or opened.
static std::string IntentDataOf(const Notification& notification) {
  // The campaign is written as null when empty, whereas the custom id is left out. Describe reads
  // these same three names, so a change to one must be made in both places.
  json::Value data =
      json::Object({{"campaign_id",
                     notification.CampaignId.empty() ? json::Value() : json::Value(notification.CampaignId)},
                    {"source", core::Name(NotificationSource::Local)}});
  if (!notification.CustomId.empty()) data.Set("custom_id", notification.CustomId);
  return json::Write(data);
}

// Without its picture, a notification can't have the picture's style.
static NotificationStyle StyleOf(const Notification& notification) {
  const bool isPicture = notification.Style == NotificationStyle::BigPictureStyle;
  if (notification.ImageURL.empty()) return isPicture ? NotificationStyle::None : notification.Style;
  // A picture without a chosen style gets the picture's style; other chosen styles are kept.
  return notification.Style == NotificationStyle::None ? NotificationStyle::BigPictureStyle
                                                       : notification.Style;
}

// A negative time stands for no date: -1 gives none, while 0 is a real date, the start of 1970.
static std::optional<core::DateTime> DateOf(int64_t milliseconds) {
  return milliseconds < 0 ? std::nullopt : std::optional(core::DateTime::FromUnixMilliseconds(milliseconds));
}

static NotificationData Describe(const AndroidNotification& notification) {
  // A missing fire time becomes a default DateTime, but a missing delivery time stays none, so
  // callers can tell that it is absent.
  NotificationData data{.Id = std::to_string(notification.Id),
                        .ChannelId = notification.Channel,
                        .Title = notification.Title,
                        .Description = notification.Text,
                        .FireDate = DateOf(notification.FireTime).value_or(core::DateTime()),
                        .DeliveryDate = DateOf(notification.DeliveryTime)};
  try {
    const json::Value intent = json::Parse(notification.IntentData);
    data.CampaignId = json::ToText(intent["campaign_id"]);
    data.CustomId = json::ToText(intent["custom_id"]);
    // An unknown source name leaves the default in place. The fields filled in before the try
    // block are kept even if the intent data can't be parsed.
    data.Source = core::Parse<NotificationSource>(json::ToText(intent["source"])).value_or(data.Source);
  } catch (const core::Error&) {  // not from this game: its source stays unknown
  }
  return data;
}

AndroidNativeBridge::AndroidNativeBridge(std::shared_ptr<INotificationManager> device,
                                         std::shared_ptr<const DeviceRecord> deviceInfo,
                                         std::shared_ptr<IPlatformLogger> logger,
                                         const std::vector<NotificationChannel>& channels)
    : _device(std::move(device)), _deviceInfo(std::move(deviceInfo)) {
  // The notification is copied into the posted task, since the reference may not outlive this
  // callback. The bridge may be gone by the time the task runs, so the task checks `self` before
  // raising the event.
  _device->Listen([self = core::Ref<AndroidNativeBridge>(this)](const AndroidNotification& notification) {
    core::DispatchQueue::Post([self, notification] {
      if (self) self->NotificationReceived(Describe(notification));
    });
  });
  logger->LogInfo("Android notification bridge initialized.");
  // Channels that the device knows but the list lacks are deleted first, compared by id alone.
  // Those in the list are then registered below, whether or not the device has them already.
  for (const NotificationChannel& known : _device->Channels())
    if (std::ranges::find(channels, known.Id, &NotificationChannel::Id) == channels.end())
      _device->DeleteChannel(known.Id);
  for (const NotificationChannel& channel : channels) {
    const std::string cannot = "Cannot register notification channel";
    // An empty id, name or description makes the constructor throw. Channels earlier in the list
    // have been registered by then.
    if (channel.Id.empty()) throw core::Argument(cannot + ", the channel ID is not specified.");
    if (channel.Name.empty())
      throw core::Argument(cannot + ": " + channel.Id + " , the channel Name is not set.");
    if (channel.Description.empty())
      throw core::Argument(cannot + ": " + channel.Id + " , the channel Description is not set.");
    _device->RegisterChannel(channel);
  }
  logger->LogInfo("Android channels registered.");
}

AuthorizationStatus AndroidNativeBridge::AuthorizationStatus() const {
  // Android asks the user for permission to notify from API level 33 on.
  constexpr int32_t firstThatAsks = 33;
  const auto& system = _deviceInfo->System.Android;
  const bool needsNoPermission = system && system->APILevel < firstThatAsks;
  // Level 32 is Authorized without asking the device; at 33, or when the record has no Android
  // data, IsPermitted decides. The enum is qualified because this method's name hides it.
  return needsNoPermission || _device->IsPermitted() ? platform::AuthorizationStatus::Authorized
                                                     : platform::AuthorizationStatus::Denied;
}

std::string AndroidNativeBridge::ScheduleLocalNotification(const Notification& notification) const {
  // The device's number is returned as text, so 17 becomes "17", and the methods below turn it
  // back. A color with zero alpha is sent as empty text, as is the picture's summary when there is
  // no picture. The fire time is sent as UTC, in milliseconds since 1970.
  return std::to_string(
      _device->Schedule({.Channel = notification.ChannelId,
                         .Title = notification.Title,
                         .Text = notification.Description,
                         .Style = StyleOf(notification),
                         .SmallIcon = notification.AppIconId,
                         .LargeIcon = notification.AdditionalIconId,
                         .Picture = notification.ImageURL,
                         .PictureSummary = notification.ImageURL.empty() ? "" : notification.Description,
                         .Color = notification.Color.a > 0 ? notification.Color.Hex() : "",
                         .Number = 1,
                         .FireTime = notification.FireTime.ToUtc().UnixMilliseconds(),
                         .ShouldAutoCancel = true,
                         .IntentData = IntentDataOf(notification)}));
}

Result<> AndroidNativeBridge::CancelScheduledNotification(const std::string& id) const {
  const auto number = core::ParseNumber<int32_t>(id);
  // An id that isn't a number, such as "abc", comes back as an error in the result and is not
  // thrown. Success means only that the device was told to cancel, not that such a notification
  // was pending.
  if (!number) return Result<>::Error(core::Argument("The id parameter is invalid."));
  _device->CancelPending(*number);
  return {};
}

NotificationStatus AndroidNativeBridge::CheckNotificationStatus(const std::string& id) const {
  const auto number = core::ParseNumber<int32_t>(id);
  // An id that isn't a number is reported as Unavailable, without asking the device.
  return number ? _device->Check(*number) : NotificationStatus::Unavailable;
}

std::optional<core::DateTime> AndroidNativeBridge::PopNotificationDeliveryTime(const std::string& id) const {
  const auto number = core::ParseNumber<int32_t>(id);
  // None has two causes: the id isn't a number, or the device answered with a negative time.
  return number ? DateOf(_device->PopDeliveryTime(*number)) : std::nullopt;
}

std::optional<NotificationData> AndroidNativeBridge::TakeLaunchingNotification() const {
  const auto notification = _device->TakeLaunchNotification();
  // Goes through Describe like a delivered notification, so a launch by one without readable
  // intent data still gives its title and text.
  return notification ? std::optional(Describe(*notification)) : std::nullopt;
}

}  // namespace platform
