/*
 * Filters events by a blocklist, passes the rest to a list of loggers, and turns identifiers into
 * headers of Ombrix's batches. The constructor creates Ombrix and places it ahead of the loggers
 * from the options. Changes of the player arrive from the identification service and set the
 * reserved identifiers, which SetIdentifier refuses to take from callers. When a session ends,
 * Ombrix reports its length back, for the log and an optional measurement.
 */
#include "platform/analytics/platform_analytics.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "foundation/modules/module_data.h"

namespace platform {

// These say who plays. Only the platform may set them.
constexpr std::array<std::string_view, 2> kReservedIdentifierKeys{"MavAccountId", "QelPlayerId"};

std::shared_ptr<AnalyticsEventBlocklist> AnalyticsEventBlocklist::Load() {
  auto list = std::make_shared<AnalyticsEventBlocklist>();
  const json::Value data = foundation::LoadModuleData("AnalyticsEventBlocklist");
  list->_blocked = json::Read<std::set<std::string>>(data["blockedEventIds"]);
  return list;
}

bool AnalyticsEventBlocklist::IsBlocked(const std::string& eventId) const {
  // The list can grow while events are being checked, so each access takes the lock.
  const std::lock_guard lock(_lock);
  return _blocked.contains(eventId);
}

void AnalyticsEventBlocklist::AddBlockedEventId(const std::string& eventId) {
  if (eventId.empty()) return;
  const std::lock_guard lock(_lock);
  _blocked.insert(eventId);
}

std::set<std::string> AnalyticsEventBlocklist::BlockedEventIds() const {
  const std::lock_guard lock(_lock);
  // Returns a copy made under the lock, so the caller can read it while others add ids.
  return _blocked;
}

PlatformAnalytics::PlatformAnalytics(const AnalyticsOptions& options, Services services,
                                     const std::filesystem::path& folder,
                                     std::shared_ptr<AnalyticsEventBlocklist> eventBlocklist)
    : _services(std::move(services)), _eventBlocklist(std::move(eventBlocklist)) {
  _services.logger->WithPrefix("[Analytics]");
  std::string appId = _services.identification->ProjectId;
  if (!options.OmbrixAppId.empty()) {
    _services.logger->LogWarning(
        "Use of OmbrixAppId detected. You should only use this if your game has a legacy OmbrixAppId.");
    appId = options.OmbrixAppId;
  }
  // Adds the prefix once, whichever source the id came from: "demo" becomes "android-demo", and
  // "android-demo" stays as it is.
  if (!appId.starts_with("android-")) appId = "android-" + appId;
  _ombrix = core::Make<Ombrix>(OmbrixOptions{.AppKey = appId, .Folder = folder});
  _ombrix->SessionClosed.Add<&PlatformAnalytics::OnSessionClosed>(this);
  _loggers.Add(_ombrix);
  for (const auto& logger : options.Loggers) _loggers.Add(logger);
  // The subscription below reports later changes, so the present player must be set here, or the
  // first events would lack their headers.
  UpdatePlayer(_services.identification->Player);
  _services.identification->PlayerUpdated.Add<&PlatformAnalytics::UpdatePlayer>(this);
}

PlatformAnalytics::~PlatformAnalytics() { _ombrix->TriggerAllEventsUpload().Forget(); }

void PlatformAnalytics::SendEvent(const std::string& eventId, const Parameters& parameters, bool oneTime) {
  // Checked before the list of loggers, so a blocked event reaches none of them, not even Ombrix.
  if (_eventBlocklist->IsBlocked(eventId)) return _services.logger->LogDebug("{0} is blocked", {eventId});
  _loggers.LogEvent(eventId, parameters, oneTime);
}

void PlatformAnalytics::SetIdentifier(const std::string& key, const std::string& value) {
  // Comes first, so that a caller can't replace the account id that UpdatePlayer has set.
  if (std::ranges::find(kReservedIdentifierKeys, key) != kReservedIdentifierKeys.end())
    return _services.logger->LogWarning("'{0}' is the platform's own header identifier", {key});
  _services.logger->LogDebug("Setting header identifier '{0}' to value '{1}'", {key, value});
  if (core::IsBlank(key))
    return _services.logger->LogDebug("Empty header identifier detected, skipping (value: '{0}')", {value});
  _ombrix->SetHeaderModifier(key, value);
}

void PlatformAnalytics::AddTrackingConsentListener(std::function<void(bool)> listener) {
  // The listener gets true for Granted and false for every other status.
  _services.trackingTransparency->OnStatusResolved(
      [listener = std::move(listener)](TrackingTransparencyStatus status) {
        listener(status == TrackingTransparencyStatus::Granted);
      });
}

void PlatformAnalytics::UpdatePlayer(const PlatformPlayer& player) {
  // Both keys get the same account id. If it changed while events were waiting, the first key
  // closes their batch under the old id; the second then finds the new batch empty and closes
  // nothing.
  for (const std::string_view key : kReservedIdentifierKeys)
    _ombrix->SetHeaderModifier(std::string(key), player.AccountId);
}

void PlatformAnalytics::OnSessionClosed(double milliseconds) {
  _services.logger->LogInfo("Finished a session with duration: {0}", {milliseconds});
  // May be null; then the length appears in the log alone.
  if (_services.sessionDuration) _services.sessionDuration->Observe(milliseconds);
}

}  // namespace platform
