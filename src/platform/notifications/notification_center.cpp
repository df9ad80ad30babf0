/*
 * Ties the device's notifications to the cache, the analytics and the push registration. The
 * bridge gives a scheduled notification its id, and the cache remembers it under that id until it
 * is received by the running game, is cancelled, or is found expired by a later Initialize.
 * Schedule and Cancel do the work on the device and in the cache; the public methods around them
 * add the analytics events once they succeed. Asking for permission and registering for pushes are
 * coroutines that nobody waits for.
 */
#include "platform/notifications/notification_center.h"

#include "engine/core/folders.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "foundation/device/platform_constants.h"
#include "platform/accounts/authentication_gate.h"
#include "platform/notifications/push_api_client.h"

namespace platform {

static std::shared_ptr<IPlatformLogger> Prefixed(std::shared_ptr<IPlatformLogger> logger) {
  logger->WithPrefix("[Notifications]");
  return logger;
}

// Members are initialized in the order of the header, not of this list. Options, _services and
// _logger have to stay declared ahead of the members that are built from them.
NotificationCenter::NotificationCenter(Services services, NotificationCenterOptions options)
    : Options(std::move(options)),
      _services(std::move(services)),
      _logger(Prefixed(_services.Logger)),
      _gate(core::Make<AuthenticationGate>(*_services.Accounts)),
      _images(core::Make<NotificationImages>(
          std::filesystem::path(foundation::PlatformConstants::PlatformFilesPath()) / "Notifications" /
              "ImageCache",
          _services.NetworkClient, _logger)),
      _analytics(_services.Analytics, Options),
      _bridge(core::Make<AndroidNativeBridge>(_services.Device, _services.DeviceInfo, _logger,
                                              Options.ChannelData)),
      _cache(FilePersistency(core::Folders::Data() / "ScheduledNotifications.json"), _logger) {}

void NotificationCenter::Initialize() {
  _analytics.ChannelStatus(_bridge->Channels());
  _bridge->NotificationReceived.Add<&NotificationCenter::OnReceived>(this);
  ReportOpened();
  ReportExpired();
  _logger->LogInfo("Initialized.");
  _analytics.PermissionStatus(AuthorizationStatus());
  if (Options.UsePushNotifications && AuthorizationStatus() == AuthorizationStatus::Authorized)
    RegisterForPushes().Forget();
}

void NotificationCenter::RequestAuthorization() { AskForPermission().Forget(); }

// The answer reaches the game through AuthorizationChanged, which stays silent if permission was
// already there.
core::Task<> NotificationCenter::AskForPermission() {
  _logger->LogInfo("Authorization requested.");
  if (AuthorizationStatus() == AuthorizationStatus::Authorized) co_return;
  const PermissionAnswer answer = co_await _bridge->RequestAuthorization();
  // The comparison is stored as 1 or 0, so an answer other than DeniedForever also clears a flag
  // left by an earlier refusal.
  core::Preferences::SetInt(NotificationAnalytics::DontAskAgain, answer == PermissionAnswer::DeniedForever);
  // Both refusals become Denied; just the preference above still tells a lasting one from a plain
  // one.
  const auto status =
      answer == PermissionAnswer::Granted ? AuthorizationStatus::Authorized : AuthorizationStatus::Denied;
  _analytics.PermissionStatus(status);
  AuthorizationChanged(status);
}

core::Task<> NotificationCenter::RegisterForPushes() {
  const std::string token = co_await _bridge->RefreshToken();
  if (core::IsBlank(token)) {
    _logger->LogWarning("Device token is empty, aborting token register");
    _analytics.TokenRetrievalFailed();
    co_return;
  }
  _logger->LogDebug("Device token retrieved");
  // The player's and the device's data are read after this wait, so the request carries the
  // account as it is once the gate has opened, not as it was at start-up.
  co_await _gate->Opened();
  const Identification& player = *_services.Identification;
  const DeviceRecord& device = *_services.DeviceInfo;
  RegisterTokenRequest request{.UserId = player.Player.AccountId,
                               .Token = token,
                               .Locale = device.Region.LanguageCode,
                               .Region = device.Region.CountryCode,
                               .Timezone = device.Region.TimeZoneOffset,
                               .BuildNumber = player.GameBuildNumber,
                               .Adid = _services.TrackingTransparency->AdvertisementId()};
  const Result<> registered = co_await RegisterDeviceToken(_services.NetworkClient, device.System.Platform,
                                                           player.TenantId(), std::move(request));
  // A failure is only logged. The next attempt comes with the next Initialize.
  registered.IfError(
      [this](const ExceptionPtr& error) { _logger->LogError(*error, "Error registering device token"); });
}

// Keeps the notification for LastInteractedNotification. If it has no delivery date, the planned
// time stands in. The last argument is true here and in ReportExpired, but false in OnReceived,
// where the game was already running.
void NotificationCenter::ReportOpened() {
  _opened = _bridge->TakeLaunchingNotification();
  if (_opened)
    _analytics.NotificationOpened(*_opened, _opened->DeliveryDate.value_or(_opened->FireDate), true);
}

// Settles the notifications whose time has come since they were cached. Two signs are weighed: the
// device's status and its recorded delivery time. With neither, there is just a warning; with at
// least one, the notification is reported as delivered, at the recorded time or else at its
// fireDate.
void NotificationCenter::ReportExpired() {
  const Ids expired = _cache.GetExpiredNotifications();
  for (const std::string& id : expired) {
    const ScheduledNotification& known = _cache.ScheduledNotifications.at(id);
    const NotificationData notification{.Id = id,
                                        .ChannelId = known.channelId,
                                        .CampaignId = known.campaignId,
                                        .CustomId = known.customId,
                                        .FireDate = known.fireDate};
    const NotificationStatus status = _bridge->CheckNotificationStatus(id);
    const auto delivered = _bridge->PopNotificationDeliveryTime(id);
    const bool isDelivered = status == NotificationStatus::Delivered;
    if (!isDelivered && !delivered) {
      _logger->LogWarning(
          "Notification with id '{0}' was expected to be delivered, but its status is {1} and we don't have "
          "a "
          "delivery date for it. Skipping analytics events for this notification.",
          {id, core::Name(status)});
      continue;
    }
    _analytics.NotificationDelivered(notification, delivered.value_or(known.fireDate), true);
    // The case without both signs was skipped above, so this holds when exactly one is present.
    // For example, status Delivered without a recorded time gives true != false: a delivery at the
    // fireDate is reported and then the abnormal one as well.
    if (isDelivered != delivered.has_value())
      _analytics.NotificationDeliveredAbnormally(notification, status, delivered);
  }
  // Erased in a second pass because `known` refers into the map during the first. The skipped ones
  // go too, or they would be examined again at each start.
  for (const std::string& id : expired) _cache.ScheduledNotifications.erase(id);
  _cache.Save();
}

void NotificationCenter::OnReceived(const NotificationData& notification) {
  // The device tells the delivery time only once.
  const auto recorded = _bridge->PopNotificationDeliveryTime(notification.Id);
  if (notification.Source != NotificationSource::Local) {
    _logger->LogWarning(
        "Received a notification that is not local, skipping processing. Only local notifications are cached "
        "and "
        "processed by the SDK.",
        {}, {{"notification_data", notification.Id}});
  } else {
    // Without this, ReportExpired would report the same delivery again at the next start.
    _cache.ScheduledNotifications.erase(notification.Id);
    _cache.Save();
    // The notification's own date comes first, then the device's record, then the planned time.
    // Arriving in a running game counts as delivered and opened at once, so both events carry this
    // time.
    const core::DateTime delivered =
        notification.DeliveryDate.value_or(recorded.value_or(notification.FireDate));
    _analytics.NotificationDelivered(notification, delivered, false);
    _analytics.NotificationOpened(notification, delivered, false);
  }
  // Raised for notifications from other sources too; these skip just the cache and the analytics.
  NotificationReceived(notification);
}

// A successful Schedule returns one id for each notification, so the first element exists here.
Result<std::string> NotificationCenter::ScheduleLocalNotification(
    const std::shared_ptr<Notification>& notification) {
  const Result<Ids> scheduled = Schedule({notification});
  if (!scheduled.IsSuccessful()) return Result<std::string>::Error(scheduled.Exception());
  _analytics.NotificationScheduled(scheduled.Value()[0], *notification);
  return scheduled.Value()[0];
}

Result<NotificationCenter::Ids> NotificationCenter::ScheduleLocalNotifications(
    const Notifications& notifications) {
  const Result<Ids> scheduled = Schedule(notifications);
  if (scheduled.IsSuccessful()) _analytics.BulkNotificationsScheduled(scheduled.Value(), notifications);
  return scheduled;
}

// Schedules all or none and returns the ids in the order of the notifications; an empty list
// succeeds without ids. Entries must not be null. The notifications themselves are changed: an
// empty ChannelId becomes the first configured channel, and ImageURL becomes the path of a local
// file.
Result<NotificationCenter::Ids> NotificationCenter::Schedule(const Notifications& notifications) {
  _logger->LogInfo("Scheduling {0} notification{1}.",
                   {notifications.size(), notifications.size() > 1 ? "s" : ""});
  if (AuthorizationStatus() != AuthorizationStatus::Authorized)
    return Result<Ids>::Error(core::InvalidOperation(
        "Attempting to schedule local notifications without authorization, please call "
        "RequestAuthorization first."));
  Ids ids;
  // Holds `ids` by reference and so sees what has been scheduled by the time of the failure. If
  // the third of five fails, `ids` has two entries, and Cancel takes both off the device and out
  // of the cache, then saves. The caller gets the first error, even if this clean-up fails as
  // well.
  const auto fail = [&](const ExceptionPtr& error) {
    Cancel(ids).IfError(
        [this](const ExceptionPtr& left) { _logger->LogError(*left, "Some notifications stay scheduled"); });
    return Result<Ids>::Error(error);
  };
  for (const auto& notification : notifications) {
    const std::string& label = notification->CustomId.empty() ? notification->Title : notification->CustomId;
    try {
      // If no channel is configured, `at` throws, and the catch below turns that into a failed
      // result.
      if (notification->ChannelId.empty()) notification->ChannelId = Options.ChannelData.at(0).Id;
      // Has to come before the bridge call, which must get the local file instead of the URL.
      if (const Result<> found = FindPicture(*notification); !found.IsSuccessful())
        return fail(found.Exception());
      ids.push_back(_bridge->ScheduleLocalNotification(*notification));
    } catch (const std::exception& error) {
      _logger->LogError(error, "Error scheduling notification '" + label + "'");
      return fail(MakeException(error));
    }
    // The values follow the field order of ScheduledNotification. Three of them are strings, so a
    // swap would compile unnoticed.
    _cache.ScheduledNotifications[ids.back()] = {notification->FireTime, notification->ChannelId,
                                                 notification->CampaignId, notification->CustomId};
    _logger->LogDebug("Scheduled notification '{0}'", {label});
  }
  // One write covers the whole batch. The failure path doesn't come here because Cancel saves by
  // itself.
  _cache.Save();
  return ids;
}

// Replaces ImageURL with the picture's local file; a blank one means that no picture is wanted. If
// there is no file, ShowWithoutImage lets the notification pass with an empty ImageURL. Otherwise
// the URL is put back and the call fails, so the same notification can be scheduled again after a
// download.
Result<> NotificationCenter::FindPicture(Notification& notification) const {
  if (core::IsBlank(notification.ImageURL)) return {};
  // FindImage still sees the URL, because arguments are evaluated before std::exchange moves the
  // old value out.
  const std::string url = std::exchange(notification.ImageURL, _images->FindImage(notification.ImageURL));
  if (!notification.ImageURL.empty()) return {};
  if (notification.ImageFallback == NotificationImageFallback::ShowWithoutImage) {
    _logger->LogWarning("Image '{0}' does not exist locally, but ShowWithoutImage fallback was used.", {url});
    return {};
  }
  notification.ImageURL = url;
  _logger->LogError("Image '{0}' does not exist locally, will not schedule notification.", {url});
  return Result<>::Error(core::InvalidOperation("Missing notification image (" + url + ")"));
}

// Goes on after a failure and collects the messages, one on each line, so success means that every
// id was cancelled. An empty list succeeds.
Result<> NotificationCenter::Cancel(const Ids& ids) {
  std::string errors;
  bool isAnyCancelled = false;
  for (const std::string& id : ids) {
    Result<> cancelled = _bridge->CancelScheduledNotification(id);
    // The cache is touched only if the device has agreed, so a refused id stays known and can be
    // cancelled later. An id that is given twice finds nothing to erase the second time and counts
    // as an error.
    if (cancelled.IsSuccessful() && !_cache.ScheduledNotifications.erase(id)) {
      _logger->LogWarning(
          "Notification cancelled on the OS but not found in the SDK cache (ID={0}); possible cache desync.",
          {id});
      cancelled = Result<>::Error(
          core::InvalidOperation("Cannot cancel a notification that was not scheduled first!"));
    }
    isAnyCancelled |= cancelled.IsSuccessful();
    cancelled.IfError([&](const ExceptionPtr& error) { errors += std::string(error->what()) + "\n"; });
  }
  if (isAnyCancelled) _cache.Save();
  return errors.empty() ? Result<>() : Result<>::Error(core::Error(errors));
}

void NotificationCenter::CancelAllScheduledNotifications() {
  _bridge->CancelAllScheduledNotifications();
  // The ids are collected for the event before Clear drops them. The device was told to cancel
  // regardless of them, which also covers notifications that the cache doesn't know.
  Ids ids;
  for (const auto& [id, notification] : _cache.ScheduledNotifications) ids.push_back(id);
  if (!ids.empty()) _analytics.BulkNotificationsCanceled(ids);
  _cache.Clear();
}

Result<> NotificationCenter::CancelScheduledNotification(const std::string& id) {
  const Result<> cancelled = Cancel({id});
  if (cancelled.IsSuccessful()) _analytics.NotificationCanceled(id);
  return cancelled;
}

// The event is sent only if every id succeeds. With two of three cancelled, the caller gets an
// error, yet those two are gone from the device and the cache.
Result<> NotificationCenter::CancelScheduledNotifications(const Ids& ids) {
  const Result<> cancelled = Cancel(ids);
  if (cancelled.IsSuccessful()) _analytics.BulkNotificationsCanceled(ids);
  return cancelled;
}

// Returns one task for each URL, in the same order, without waiting. A URL that occurs twice while
// its download runs gets the same download.
std::vector<core::Task<Result<std::string>>> NotificationCenter::PreloadRemoteImageURLs(
    const std::vector<std::string>& urls) {
  std::vector<core::Task<Result<std::string>>> pictures;
  for (const std::string& url : urls) pictures.push_back(_images->DownloadAndCacheImage(url));
  return pictures;
}

}  // namespace platform
