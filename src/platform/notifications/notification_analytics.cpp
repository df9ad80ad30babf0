/*
 * Turns what happens to notifications into analytics events with text parameters. The constructor
 * settles which reports are wanted. Most public methods first check their switch, then gather
 * parameters through the shared Describe helpers or directly, and pass them to Send, which adds
 * the common prefix. The object changes nothing of its own after construction.
 */
#include "platform/notifications/notification_analytics.h"

#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "foundation/device/platform_constants.h"

namespace platform {

using Parameters = IAnalytics::Parameters;

// Converts to UTC first, so that dates from devices in different time zones can be compared.
static std::string Stamp(core::DateTime date) {
  return date.ToUtc().Format(foundation::PlatformConstants::ISODateFormat);
}
static std::string TrueOrFalse(bool value) { return value ? "True" : "False"; }

// Holds what the events about a single notification have in common. Empty values are left out
// rather than sent as empty text.
static Parameters DescribeNotification(const std::string& id, const std::string& channel,
                                       const std::string& campaign, const std::string& custom) {
  Parameters parameters{{"unique_id", id}};
  // The pairs hold pointers, so the texts aren't copied just to be checked.
  for (const auto& [key, value] :
       {std::pair("channel", &channel), {"campaign_id", &campaign}, {"custom_id", &custom}})
    if (!value->empty()) parameters[key] = *value;
  return parameters;
}

static Parameters DescribeDelivery(const NotificationData& notification, bool background) {
  Parameters parameters = DescribeNotification(notification.Id, notification.ChannelId,
                                               notification.CampaignId, notification.CustomId);
  parameters["background"] = TrueOrFalse(background);
  return parameters;
}

// If the main option is off, every switch is set to false, so the methods need to check only their
// own. `analytics` must not be null, as Send uses it unchecked.
NotificationAnalytics::NotificationAnalytics(std::shared_ptr<IAnalytics> analytics,
                                             const NotificationCenterOptions& options)
    : _analytics(std::move(analytics)),
      _reports(options.SendNotificationAnalytics
                   ? options.AnalyticsOptions
                   : NotificationCenterAnalyticsOptions{false, false, false, false, false, false}) {}

// Doesn't look at the switches: a caller must do that before it gets here.
void NotificationAnalytics::Send(const char* event, const Parameters& parameters) const {
  _analytics->SendEvent(std::string("notifications:") + event, parameters);
}

// NotDetermined is sent as "unknown", the other states by their names in lower case, such as
// "denied". The stored refusal counts only while permission is missing, so a leftover 1 gives
// "False" once the player has authorized notifications.
void NotificationAnalytics::PermissionStatus(AuthorizationStatus status) const {
  if (!_reports.PermissionStatus) return;
  const bool isAuthorized = status == AuthorizationStatus::Authorized;
  Send("PermissionStatus",
       {{"status",
         status == AuthorizationStatus::NotDetermined ? "unknown" : core::utf8::ToLower(core::Name(status))},
        {"dont_ask_again", TrueOrFalse(!isAuthorized && core::Preferences::GetInt(DontAskAgain))}});
}

void NotificationAnalytics::ChannelStatus(const std::vector<NotificationChannel>& channels) const {
  if (!_reports.ChannelsStatus) return;
  // The channel ids themselves become the parameter names, each with "True" or "False". With no
  // channels, the event is still sent, without parameters.
  Parameters enabled;
  for (const NotificationChannel& channel : channels) enabled[channel.Id] = TrueOrFalse(channel.Enabled());
  Send("ChannelStatus", enabled);
}

void NotificationAnalytics::NotificationCanceled(const std::string& id) const {
  if (_reports.NotificationCanceled) Send("NotificationCanceled", {{"unique_id", id}});
}

// Sends one event for the whole batch, under the same switch as a single cancellation. The ids
// "1001" and "1002" become "1001,1002".
void NotificationAnalytics::BulkNotificationsCanceled(const Ids& ids) const {
  if (_reports.NotificationCanceled) Send("BulkNotificationCanceled", {{"unique_ids", core::Join(ids, ",")}});
}

void NotificationAnalytics::NotificationScheduled(const std::string& id,
                                                  const Notification& notification) const {
  if (!_reports.NotificationScheduled) return;
  Parameters parameters =
      DescribeNotification(id, notification.ChannelId, notification.CampaignId, notification.CustomId);
  parameters["scheduled_date"] = Stamp(notification.FireTime);
  Send("NotificationScheduled", parameters);
}

// Sends one event in which each parameter is a list. The pointers in `notifications` must not be
// null.
void NotificationAnalytics::BulkNotificationsScheduled(const Ids& ids,
                                                       const Notifications& notifications) const {
  if (!_reports.NotificationScheduled) return;
  // Goes through the notifications in their order, so the second value in each list belongs to the
  // second id. Empty values are kept here, unlike in the event for a single notification, since
  // leaving one out would shift those after it.
  const auto each = [&](auto&& read) {
    std::vector<std::string> values;
    for (const auto& notification : notifications) values.push_back(read(*notification));
    return core::Join(values, ",");
  };
  Send("BulkNotificationScheduled",
       {{"unique_ids", core::Join(ids, ",")},
        {"channel_ids", each([](const Notification& n) { return n.ChannelId; })},
        {"campaign_ids", each([](const Notification& n) { return n.CampaignId; })},
        {"custom_ids", each([](const Notification& n) { return n.CustomId; })},
        {"scheduled_dates", each([](const Notification& n) { return Stamp(n.FireTime); })}});
}

// The delivery date comes as an argument of its own, because the one in NotificationData may be
// missing; that one isn't read here.
void NotificationAnalytics::NotificationDelivered(const NotificationData& notification,
                                                  core::DateTime delivered, bool background) const {
  if (!_reports.NotificationDelivered) return;
  Parameters parameters = DescribeDelivery(notification, background);
  parameters["scheduled_date"] = Stamp(notification.FireDate);
  parameters["delivery_date"] = Stamp(delivered);
  Send("NotificationDelivered", parameters);
}

void NotificationAnalytics::NotificationOpened(const NotificationData& notification, core::DateTime delivered,
                                               bool background) const {
  if (!_reports.NotificationOpened) return;
  Parameters parameters = DescribeDelivery(notification, background);
  parameters["scheduled_date"] = Stamp(notification.FireDate);
  parameters["delivery_date"] = Stamp(delivered);
  // Takes the moment of this call, so the method should be called as soon as the opening is
  // noticed.
  parameters["opened_date"] = Stamp(core::DateTime::Now());
  Send("NotificationOpened", parameters);
}

// Shares the switch of the normal delivery event, and always reports the delivery as one in the
// background.
void NotificationAnalytics::NotificationDeliveredAbnormally(const NotificationData& notification,
                                                            NotificationStatus status,
                                                            std::optional<core::DateTime> delivered) const {
  if (!_reports.NotificationDelivered) return;
  Parameters parameters = DescribeDelivery(notification, true);
  parameters["status"] = core::Name(status);
  parameters["scheduled_date"] = Stamp(notification.FireDate);
  // A missing date is sent as the text "null", so this parameter is present in every such event.
  parameters["delivery_date"] = delivered ? Stamp(*delivered) : "null";
  Send("NotificationDeliveredAbnormally", parameters);
}

// Checks no switch, so this event is sent whatever the options say.
void NotificationAnalytics::TokenRetrievalFailed() const { Send("TokenRetrievalFailed", {}); }

}  // namespace platform
