/*
 * Turns opened links of the game's own domains into events, creates such links, and reports the
 * install and its origin to the web service. An opened link is cut down to its short id, looked up
 * at the service, kept in _sessionLinks by action and then raised through OnDeepLink. The install
 * is reported first: a flag in the preferences records it, and attribution is held back until that
 * flag is set. Work started by an event runs as a coroutine nobody waits for, so its failures go
 * to the log.
 */
#include "platform/links/deep_link_service.h"

#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "engine/device/links.h"
#include "engine/http/url.h"
#include "foundation/modules/module_data.h"
#include "platform/analytics/platform_singular.h"

FIELDS(platform::DeepLinkConfig, {"Domains", &R::Domains})

namespace platform {

// Keys in the player's preferences, so a renamed one loses what earlier runs stored: without the
// first, the install would be reported again. They hold 1, the attribution as JSON, and the
// "network|id|name" text last sent.
constexpr std::string_view kInstallEventSent = "Platform_DeepLinkService_InstallEventSent",
                           kInstallAttribution = "Platform_DeepLinkService_InstallAttribution",
                           kInstallAttributionSent = "Platform_DeepLinkService_InstallAttributionSent";

DeepLinkConfig DeepLinkConfig::Load() {
  const json::Value stored = foundation::LoadModuleData("DeepLinkConfig");
  auto config = stored.IsNull() ? DeepLinkConfig()
                                : json::Read<DeepLinkConfig>(stored, json::Lenient, "DeepLinkConfig");
  // An empty domain would match a link whose host is empty, and in first place it would leave
  // DefaultDomain() empty.
  std::erase(config.Domains, "");
  return config;
}

// Empty unless the link is the game's own.
static std::string ShortIdOf(const std::string& link, const DeepLinkConfig& config) {
  const auto url = http::Url::Parse(link);
  if (!url || std::ranges::find(config.Domains, url->Host()) == config.Domains.end()) return {};
  // "/x/Ab3/" becomes "/x/Ab3" and then "Ab3". For a bare "/" nothing is left: rfind gives npos,
  // npos + 1 wraps to 0, and the empty result makes OnDeeplink ignore the link.
  std::string path = url->Path();
  while (path.ends_with('/')) path.pop_back();
  return path.substr(path.rfind('/') + 1);
}

DeepLinkService::DeepLinkService(DeepLinkConfig config, Services services)
    : _config(std::move(config)), _services(std::move(services)), _api(_services.NetworkClient) {
  _services.Logger->WithPrefix("[DeepLink]");
  OnAttribution.Add<&DeepLinkService::KeepAttribution>(this);
  // Comes before Singular's event is connected, so that an attribution equal to the stored one
  // isn't announced as a change.
  LoadPersistedInstallAttribution();
  if (_services.Singular)
    _services.Singular->AttributionChanged().Add<&DeepLinkService::OnSingularAttributionChanged>(this);
  // The install report waits for the tracking status, because Device::Describe puts the
  // advertising id into it.
  _services.TrackingTransparency->OnStatusResolved([self = core::Ref<DeepLinkService>(this)](auto) {
    if (self) self->ReportInstall().Forget();
  });
  if (!_services.Links) return;
  _services.Links->Opened.Add<&DeepLinkService::OnDeeplink>(this);
  // The link that started the game came before this service could listen. Handlers of OnDeepLink
  // may be added too late for it; GetSessionParameter still finds it once it is resolved.
  if (const std::string launch = _services.Links->TakeLaunchLink(); !launch.empty()) OnDeeplink(launch);
}

void DeepLinkService::Dispose() {
  if (_services.Links) _services.Links->Opened.Remove<&DeepLinkService::OnDeeplink>(this);
  if (_services.Singular)
    _services.Singular->AttributionChanged().Remove<&DeepLinkService::OnSingularAttributionChanged>(this);
}

// ---- Links ----

void DeepLinkService::OnDeeplink(const std::string& url) {
  if (std::string shortId = ShortIdOf(url, _config); !shortId.empty())
    ProcessDeepLink(std::move(shortId)).Forget();
}

// Takes the id by value, since OnDeeplink doesn't wait and its string is gone before the answer
// arrives.
core::Task<> DeepLinkService::ProcessDeepLink(std::string shortId) {
  const Result<DeepLink> link = co_await _api.GetDeepLink(shortId);
  if (!link.IsSuccessful()) {
    _services.Logger->LogError(*link.Exception(), "Failed to resolve deep link for short ID '" + shortId +
                                                      "'; OnDeepLink not raised.");
    co_return;
  }
  // Stored before the event, so a handler that calls GetSessionParameter finds this link. A later
  // link with the same action replaces it.
  _sessionLinks[link.Value().ActionId] = link.Value();
  OnDeepLink(link.Value());
}

core::Task<Result<DeepLink>> DeepLinkService::Generate(std::string actionId, std::string payload,
                                                       LinkOptions options) {
  // Only a missing Domain falls back to the default; one that is set but empty fails the next
  // check.
  const std::string domain = options.Domain.value_or(_config.DefaultDomain());
  if (domain.empty()) co_return Result<DeepLink>::Error(core::Argument("Domain can't be null"));
  if (actionId.empty()) co_return Result<DeepLink>::Error(core::Argument("ActionId can't be null"));
  const Identification& game = *_services.Identification;
  const CreateDeepLinkRequest request{.Domain = domain,
                                      .ProjectId = game.ProjectId,
                                      .Environment = std::string(ToLowercaseString(game.Environment)),
                                      .AccountId = game.Player.AccountId,
                                      .ActionId = std::move(actionId),
                                      .Payload = std::move(payload),
                                      .SecondsToExpire = std::max(options.SecondsToExpire, 0)};
  const Result<DeepLink> link = co_await _api.CreateDeepLink(request);
  if (link.IsSuccessful()) co_return link;
  co_return Result<DeepLink>::Error(
      core::Error(std::string("Failed to create the deep link: ") + link.Exception()->what()));
}

// ---- The install ----

std::string DeepLinkService::Fiu() const { return core::utf8::ToLower(_services.Identification->DeviceId()); }

int64_t DeepLinkService::ElapsedSinceFirstOpenMs() const {
  const core::TimeSpan elapsed =
      core::DateTime::Now() - _services.Identification->FirstInstall.GameInstallDate();
  // A clock that was set back makes the span negative, so -5000 is sent as 0.
  return std::max<int64_t>(std::chrono::duration_cast<std::chrono::milliseconds>(elapsed).count(), 0);
}

bool DeepLinkService::InstallEventAlreadySent() const {
  return _services.Preferences->GetInt(kInstallEventSent, -1) == 1;
}

core::Task<> DeepLinkService::ReportInstall() {
  const Result<> reported = co_await SendInstallEvent();
  if (!reported.IsSuccessful()) _services.Logger->LogError(reported.Exception()->what());
  // SendInstallEvent already tries this after a new report. This call serves an install reported
  // in an earlier run, whose attribution may still be due; if it has just been sent, the stored
  // key stops it.
  co_await TrySendInstallAttribution();
}

core::Task<Result<>> DeepLinkService::SendInstallEvent(bool isForced) {
  if (!isForced && InstallEventAlreadySent()) {
    _services.Logger->LogDebug("Install event has been sent already");
    co_return Result<>::Success();
  }
  const Identification& game = *_services.Identification;
  // Id and elapsed time come from the first install; version, build and timestamp from the current
  // one. The factor 1000 gives the record's milliseconds: 1700000000 becomes 1700000000000.
  const CreateInstallEventRequest request{
      .TenantId = game.TenantId(),
      .AccountId = game.Player.AccountId,
      .Device = Device::Describe(*_services.DeviceInfo, *_services.TrackingTransparency),
      .InstallInfo = {.InstallId = game.FirstInstall.GameInstallId,
                      .BundleId = game.BundleId,
                      .AppVersion = game.CurrentInstall.GameVersion,
                      .BuildNumber = game.CurrentInstall.GameBuildNumber,
                      .Timestamp = game.CurrentInstall.GameInstallTimestamp * 1000,
                      .ElapsedSinceFirstOpenMs = ElapsedSinceFirstOpenMs()},
      .Fiu = Fiu()};
  _services.Logger->LogInfo("Sending install event");
  const Result<InstallEvent> install = co_await _api.CreateInstallEvent(request);
  if (!install.IsSuccessful())
    co_return Result<>::Error(
        core::Error(std::string("Failed to send install event: ") + install.Exception()->what()));
  // Set only on success, so that the next call tries a failed report again, and before
  // TrySendInstallAttribution, which gives up while the flag is missing.
  _services.Preferences->SetInt(kInstallEventSent, 1);
  _services.Preferences->Save();
  if (install.Value().Attribution) SaveInstallAttribution(*install.Value().Attribution);
  OnInstallEventSent();
  co_await TrySendInstallAttribution();
  co_return Result<>::Success();
}

void DeepLinkService::LoadPersistedInstallAttribution() {
  if (_services.Preferences->HasKey(kInstallAttribution)) try {
      _installAttribution = json::Read<DeepLinkInstallAttribution>(
          json::Parse(_services.Preferences->GetString(kInstallAttribution), kInstallAttribution));
    } catch (const core::Error& error) {
      _services.Logger->LogDebug("Failed to load persisted install attribution: {0}", {error.what()});
    }
}

void DeepLinkService::SaveInstallAttribution(const DeepLinkInstallAttribution& attribution) {
  // Compared before the member is overwritten. An unset optional differs from any value, so the
  // first attribution is announced too.
  const bool hasChanged = _installAttribution != attribution;
  _installAttribution = attribution;
  _services.Preferences->SetString(kInstallAttribution, json::Write(json::From(attribution)));
  _services.Preferences->Save();
  if (hasChanged) OnInstallAttribution(attribution);
}

DeepLinkInstallAttribution DeepLinkService::SingularsAttribution() const {
  if (!_services.Singular) return {};
  const DeepLinkInstallAttribution known{
      .Network = _services.Singular->AttributionSource(),
      .TrackerCampaignId = _services.Singular->AttributionCampaignId(),
      .TrackerCampaignName = _services.Singular->AttributionCampaignName()};
  // Blank only if all three are: a network alone is enough to count as known.
  const bool isEmpty = core::IsBlank(known.Network + known.TrackerCampaignId + known.TrackerCampaignName);
  return isEmpty ? DeepLinkInstallAttribution() : known;
}

void DeepLinkService::OnSingularAttributionChanged() {
  if (const auto known = SingularsAttribution(); known != DeepLinkInstallAttribution())
    SaveInstallAttribution(known);
  TrySendInstallAttribution().Forget();
}

core::Task<> DeepLinkService::TrySendInstallAttribution() {
  const DeepLinkInstallAttribution known = SingularsAttribution();
  const std::string key = known.Network + "|" + known.TrackerCampaignId + "|" + known.TrackerCampaignName;
  // Stops if nothing is known, another request is under way, the install isn't reported yet, or
  // this same attribution, such as "net|42|spring", was the last one sent.
  if (known == DeepLinkInstallAttribution() || _isSendingAttribution || !InstallEventAlreadySent() ||
      _services.Preferences->GetString(kInstallAttributionSent) == key)
    co_return;
  const Identification& game = *_services.Identification;
  const TrackInstallAttributionRequest request{.TrackerCampaignId = known.TrackerCampaignId,
                                               .TrackerCampaignName = known.TrackerCampaignName,
                                               .Network = known.Network,
                                               .UserId = game.Player.AccountId,
                                               .TenantId = game.TenantId(),
                                               .Fiu = Fiu(),
                                               .BundleId = game.BundleId,
                                               .ElapsedSinceFirstOpenMs = ElapsedSinceFirstOpenMs()};
  // Set before the wait and cleared right after it, whatever the result, as several events can
  // start this coroutine while a request is still open.
  _isSendingAttribution = true;
  _services.Logger->LogInfo("Sending install attribution");
  const Result<> sent = co_await _api.SendInstallAttribution(request);
  _isSendingAttribution = false;
  if (!sent.IsSuccessful()) {
    _services.Logger->LogError("Failed to send install attribution: {0}", {sent.Exception()->what()});
    co_return;
  }
  // The key was built before the wait, so it names what was sent even if Singular's data has
  // changed since. After a failure the old key stays and the next call tries again.
  _services.Preferences->SetString(kInstallAttributionSent, key);
  _services.Preferences->Save();
}

core::Task<Result<>> DeepLinkService::DeleteInstalls() {
  return _api.DeleteInstalls(Device::Describe(*_services.DeviceInfo, *_services.TrackingTransparency));
}

}  // namespace platform
