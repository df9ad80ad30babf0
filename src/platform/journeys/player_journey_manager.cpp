/*
 * Runs the journeys of one player. The constructor turns options and services into a
 * JourneyProfile, builds a PlayerJourney from it and passes its sync and action events on to the
 * manager's own. A metagame connection, a return to the foreground and a resolved tracking status
 * each start Refresh(), which sends the device data first if the service still lacks it. When
 * _journey is null, the public requests return a 400 error instead of reaching the service.
 * Dispose can set it to null while a coroutine is suspended, so code that needs it after a
 * co_await checks it again.
 */
#include "platform/journeys/player_journey_manager.h"

#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

PlayerJourneyManager::PlayerJourneyManager(const LiveOpsOptions& liveOps, const PlayerJourneyOptions& options,
                                           Services services, std::filesystem::path folder)
    : _services(std::move(services)) {
  _services.Logger->WithPrefix("[PlayerJourney]");
  JourneyProfile profile;
  profile.settings.ApiToken = liveOps.ApiToken;
  profile.settings.PopupRetryTimeout = options.PopupRetryTimeoutInSeconds;
  profile.settings.DaysCacheActions = options.ActionsCachingWindowInDays;
  profile.settings.RetryCount = -1;
  profile.settings.FeatureToogle = {
      {{"send_analytics", true}, {"list_sync_parameters", true}, {"send_popup_cache_confirm_info", true}}};
  profile.version = _services.Identification->PlatformVersion;
  profile.polls = false;
  profile.reportsAll = profile.reportsAnswers = profile.confirmsAgain = true;
  profile.reportsPreparations = false;
  profile.actionText = "ActionId={0}, Payload={1}, ActionType={2}, Execute={3}";
  profile.playerId = _services.Identification->Player.AccountId;
  profile.address = ServiceUrl(PlatformServiceHosts().PlayerJourneyHost);
  profile.networking = _services.NetworkClient;
  profile.tenantId = _services.Identification->TenantId();
  profile.folder = std::move(folder);
  profile.analytics = _services.Analytics;
  profile.popupTool = _services.Popups;
  if (const auto metagame = _services.Metagame)
    profile.subscribe = [metagame](const std::string& route, JourneyProfile::Take take) {
      // The lambda holds its own shared pointer to the adapter, so the profile can subscribe
      // without depending on the manager's lifetime.
      return metagame->Subscribe(route, std::move(take));
    };
  _journey = core::Make<PlayerJourney>(std::move(profile));
  // Without a usable journey no event is hooked up below, so nothing starts a refresh, and later
  // requests return NotInitialized.
  if (!_journey->IsInitialized()) {
    _journey = nullptr;
    return;
  }
  _journey->OnSyncComplete.Add<&PlayerJourneyManager::TellSync>(this);
  _journey->OnActionTriggered.Add<&PlayerJourneyManager::TellAction>(this);
  _services.Metagame->OnConnected.Add<&PlayerJourneyManager::RefreshPlayerJourneys>(this);
  if (_services.Application)
    _services.Application->ApplicationEnteredForeground.Add<&PlayerJourneyManager::RefreshPlayerJourneys>(
        this);
  // The connection may have been made before the handler above was added, and that event won't
  // come again for it, so the first refresh starts here.
  if (_services.Metagame->IsConnected()) RefreshPlayerJourneys();
  // Refresh holds back the device data while the status is pending, so it has to run again once
  // the player's choice is known. The callback may come late, hence the check of self.
  _services.TrackingTransparency->OnStatusResolved([self = core::Ref<PlayerJourneyManager>(this)](auto) {
    if (self) self->RefreshPlayerJourneys();
  });
}

void PlayerJourneyManager::Dispose() { _journey = nullptr; }

// Event handlers can't await, so the task is left to run by itself; Refresh logs a failed device
// update.
void PlayerJourneyManager::RefreshPlayerJourneys() { Refresh().Forget(); }

// First tells the service on which device the player plays. If that fails, the next refresh tries again.
core::Task<> PlayerJourneyManager::Refresh() {
  // Waits for the tracking status because PlatformData reads the advertisement id, which depends
  // on it. While it is pending, the journeys are still refreshed, just without this step.
  if (!_isDeviceKnown && _services.TrackingTransparency->Status() != TrackingTransparencyStatus::Pending) {
    const std::map<std::string, std::string> nothingElse;
    // An empty map is enough: UpdatePlayerData adds the platform's own entries to whatever it
    // gets.
    const Result<> sent = co_await UpdatePlayerData(nothingElse);
    _isDeviceKnown = sent.IsSuccessful();
    if (!_isDeviceKnown)
      _services.Logger->LogError("Initial player data update failed: {0}", {sent.Exception()->what()});
  }
  // Runs even if the update above failed. The check is needed because Dispose may have run during
  // the co_await.
  if (_journey) _journey->Refresh().Forget();
}

static ApiError NotInitialized() { return {400, "SDK not initialized"}; }

core::Task<Result<JourneyConfigs>> PlayerJourneyManager::GetJourneyConfigs(
    std::vector<std::string> journeyIds) {
  // Bad calls are answered before any request: first a missing journey, then an empty list of ids.
  if (!_journey) co_return Result<JourneyConfigs>::Error(NotInitialized());
  if (journeyIds.empty()) co_return Result<JourneyConfigs>::Error(ApiError(400, "Invalid parameters"));
  try {
    const JourneyConfigs configs = co_await _journey->Api().GetJourneyConfigs(journeyIds);
    co_return configs;
  } catch (const ApiError& error) {
    _services.Logger->LogWarning("Failed to get journey configs: {0}", {error.what()});
    // The request may outlast the journey, and its analytics go with it, so the failure is
    // reported only if the journey is still there. The caller gets the error either way.
    if (_journey) _journey->Analytics().SendFailure("player-journey:journey-configs-failed", error);
    co_return Result<JourneyConfigs>::Error(error);
  }
}

core::Task<Result<PlayerJourneyState>> PlayerJourneyManager::GetPlayerJourneys() {
  if (!_journey) co_return Result<PlayerJourneyState>::Error(NotInitialized());
  // Asks the journey directly, so unlike Refresh() it doesn't send device data first, and the
  // caller gets the outcome.
  const Result<PlayerJourneyState> state = co_await _journey->Refresh();
  co_return state;
}

// Builds the entries that accompany each player data update. Devices other than Android get three;
// Android adds the advertisement id, and the Android id if the device record has one.
std::map<std::string, std::string> PlayerJourneyManager::PlatformData() const {
  const Identification& game = *_services.Identification;
  const SystemInfo& system = _services.DeviceInfo->System;
  std::map<std::string, std::string> data{
      {"platform_project_id", game.ProjectId},
      {"platform_environment", std::string(ToLowercaseString(game.Environment))},
      {"platform_device_platform", ToLowerString(system.Platform)}};
  if (system.Platform == PlatformType::Android) {
    data["platform_gaid"] = _services.TrackingTransparency->AdvertisementId();
    if (system.Android) data["platform_aid"] = system.Android->AndroidId;
  }
  return data;
}

core::Task<Result<>> PlayerJourneyManager::UpdatePlayerData(std::map<std::string, std::string> playerData) {
  if (!_journey) co_return Result<>::Error(NotInitialized());
  // Starts from the platform's entries and adds the game's. Names with the reserved prefix are
  // skipped, so a game can't overwrite them: of "level" and "platform_aid", only "level" is added,
  // and the other is logged. A skipped entry doesn't fail the call.
  std::map<std::string, std::string> data = PlatformData();
  for (const auto& [name, value] : playerData)
    if (name.empty() || name.starts_with("platform_"))
      _services.Logger->LogWarning(
          name.empty() ? "Invalid player data, skipping entry" : "Reserved entry, skipping entry", {},
          {{"skipped_entry", name}, {"skipped_value", value}});
    else
      data[name] = value;
  try {
    co_await _journey->Api().UpdatePlayerData(data);
    co_return Result<>::Success();
  } catch (const ApiError& error) {
    co_return Result<>::Error(error);
  }
}

core::Task<Result<>> PlayerJourneyManager::ConfirmAction(std::string actionId) {
  if (!_journey) co_return Result<>::Error(NotInitialized());
  if (actionId.empty()) co_return Result<>::Error(ApiError(400, "Action id is null or empty"));
  try {
    co_await _journey->Api().ConfirmAction(actionId);
    // Reached only if the service took the confirmation, so a failed one leaves no such event.
    if (_journey)
      _journey->Analytics().SendEvent("player-journey:send-action-confirmed-request",
                                      {{"action-id", actionId}});
    co_return Result<>::Success();
  } catch (const ApiError& error) {
    co_return Result<>::Error(error);
  }
}

}  // namespace platform
