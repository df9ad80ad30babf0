/*
 * Cancels and rebuilds the device's schedule whenever the game is paused, resumed or quit. Each
 * pass first takes back what was scheduled, tells the sources which local notifications had not
 * fired yet, and then asks them for new ones. Local notifications are added only for the
 * background, reminders to come back in both cases. Two members carry state from one pass to the
 * next: the local notifications now scheduled, and whether the last pass for the background got to
 * its end.
 */
#include "liveops/rudara_notification_scheduler.h"

#include "engine/core/application.h"
#include "engine/core/shared_random.h"
#include "engine/core/utf8.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/notifications/notification_center.h"

namespace liveops {

using platform::NotificationBuilder;

// Keeps an exception from one step from stopping those after it, such as Welcome after a failed
// Reschedule. Only types derived from std::exception are caught.
template <class F>
static void Recorded(const char* failure, F&& step) {
  try {
    step();
  } catch (const std::exception& error) {
    platform::ObservabilityToolsWrapper::RecordException(error, {{"message", failure}, {"handled", "true"}});
  }
}

static bool IsAhead(const RudaraLocalNotification& notification) {
  return notification.FireUtcDate.ToUtc() > core::DateTime::Now();
}

RudaraNotificationScheduler::RudaraNotificationScheduler(std::shared_ptr<platform::NotificationCenter> center,
                                                         Sources sources)
    : _center(std::move(center)), _sources(std::move(sources)) {
  core::Application::PauseChanged.Add<&RudaraNotificationScheduler::OnPauseChanged>(this);
  core::Application::Quitting.Add<&RudaraNotificationScheduler::OnQuitting>(this);
  // Starting the game is handled like coming back to it, so leftovers of the last session are
  // cancelled here.
  OnPauseChanged(false);
}

void RudaraNotificationScheduler::OnPauseChanged(bool isPaused) {
  Reschedule(isPaused);
  if (!isPaused) Welcome();
}

void RudaraNotificationScheduler::OnQuitting() {
  // Quitting often follows a pause that has scheduled everything already. The flag is still false
  // if that pass failed or had no permission, and then this tries again.
  if (!_isScheduledForBackground) Reschedule(true);
}

void RudaraNotificationScheduler::Welcome() {
  Recorded("Failed to clear delivered notifications", [this] { _center->ClearNotificationsFromStatusBar(); });
  // Players allow notifications in the device's settings. When they return from there, this runs again.
  if (_center->AuthorizationStatus() != platform::AuthorizationStatus::Authorized) return;
  Recorded("Failed to preload the notifications' pictures", [this] {
    const std::vector<std::string> urls = _sources.ImageUrls();
    _center->PreloadRemoteImageURLs({urls.begin(), urls.end()});
  });
}

void RudaraNotificationScheduler::Reschedule(bool isInBackground) {
  Recorded("Failed to schedule local notifications", [&] {
    // Emptying the member at once means that a batch is reported at most once, even if a later
    // step throws.
    Notifications unfired = std::exchange(_backgroundLocals, {});
    std::erase_if(unfired,
                  [](const RudaraLocalNotification& notification) { return !IsAhead(notification); });
    _center->CancelAllScheduledNotifications();
    _isScheduledForBackground = false;
    // Has to come before LocalNotifications is called below, because the sources may offer a
    // notification again only after hearing that it was cancelled.
    if (!unfired.empty()) _sources.UnfiredCancelled(unfired);
    if (_center->AuthorizationStatus() != platform::AuthorizationStatus::Authorized) return;

    Notifications locals;
    if (isInBackground)
      std::ranges::copy_if(_localOverride ? *_localOverride : _sources.LocalNotifications(),
                           std::back_inserter(locals), IsAhead);
    // A copy, since the local ones are also kept by themselves: retention reminders are never
    // reported as unfired.
    Notifications all = locals;
    std::ranges::move(PickRetentionNotifications(), std::back_inserter(all));
    Schedule(all);
    // Set only after Schedule returns, so a failure leaves the list empty and the flag false.
    _backgroundLocals = std::move(locals);
    _isScheduledForBackground = isInBackground;
  });
}

// Retention reminders are cancelled too, until the next pause or return schedules them again. The
// list is kept even without permission, and each later pause schedules those of its entries that
// are still ahead.
void RudaraNotificationScheduler::ScheduleNow(Notifications notifications) {
  _localOverride = std::move(notifications);
  _center->CancelAllScheduledNotifications();
  if (_center->AuthorizationStatus() == platform::AuthorizationStatus::Authorized) Schedule(*_localOverride);
}

RudaraNotificationScheduler::Notifications RudaraNotificationScheduler::PickRetentionNotifications() const {
  Notifications picked;
  const Notifications pool = _sources.RetentionNotifications();
  if (pool.empty()) return picked;
  const core::DateTime now = core::DateTime::Now();
  // The draws are independent, so the same text can come up on several days. Id and date of the
  // entry are overwritten, for example with "retention7" and now plus 7 days.
  for (const int32_t days : {1, 2, 3, 7, 10, 14, 21, 28}) {
    RudaraLocalNotification& notification =
        picked.emplace_back(pool[core::SharedRandom::Range(0, int32_t(pool.size()))]);
    notification.AnalyticsId = "retention" + std::to_string(days);
    notification.FireUtcDate = now + std::chrono::days(days);
  }
  return picked;
}

// Lengths are in UTF-16 units, and cutting between whole characters keeps an emoji's two units
// together.
std::string RudaraNotificationScheduler::Fit(const std::string& text, size_t maxLength) {
  if (core::utf8::Utf16Length(text) <= maxLength) return text;
  std::string fitting;
  for (std::string_view rest = text; !rest.empty();) {
    std::string longer = fitting;
    core::utf8::Append(longer, core::utf8::Take(rest));
    // Stopping at maxLength rather than beyond it leaves one unit for "…". With a limit of 5,
    // "abcdefg" becomes "abcd…", while "abc🏆d" becomes "abc…", as the emoji would fill the fifth
    // unit.
    if (core::utf8::Utf16Length(longer) >= maxLength) break;
    fitting = std::move(longer);
  }
  return fitting + "…";
}

void RudaraNotificationScheduler::Schedule(const Notifications& notifications) const {
  platform::NotificationCenter::Notifications built;
  for (const RudaraLocalNotification& notification : notifications) {
    NotificationBuilder builder =
        NotificationBuilder::Create(Fit(notification.Title, NotificationBuilder::MaxTitleSize),
                                    Fit(notification.Message, NotificationBuilder::MaxDescriptionSize));
    builder.WithDateTimeTrigger(notification.FireUtcDate.ToUtc())
        .WithCustomChannel("default")
        .WithAppIcon("notification_icon")
        .WithCustomId(notification.AnalyticsId)
        .WithStyle(platform::NotificationStyle::BigTextStyle);
    if (!notification.PictureUrl.empty())
      builder.WithStyle(platform::NotificationStyle::BigPictureStyle)
          .WithImageURL(notification.PictureUrl, platform::NotificationImageFallback::ShowWithoutImage);
    // A notification that can't be built is left out, and the others are still scheduled.
    builder.Build().IfSuccess([&](const auto& made) { built.push_back(made); });
  }
  // The center logs its own errors.
  if (!built.empty()) (void)_center->ScheduleLocalNotifications(built);
}

}  // namespace liveops
