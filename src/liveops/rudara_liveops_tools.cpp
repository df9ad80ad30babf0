/*
 * Sets up the popup tool, the remote rules and the player journeys, and controls when popups may
 * appear. The constructor builds the popup tool first, because the other two receive it. Each of
 * the three gets a completion callback from a shared startup tracker, which sends one event when
 * all have started. Later the journeys' progress flows to the inbox, while blocking, pausing and
 * matches decide whether popups may show. Dispose takes the tools down with the journeys first.
 */
#include "liveops/rudara_liveops_tools.h"

#include "analytics/rudara_analytics.h"
#include "configuration/client_config.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/device/address_opener.h"
#include "engine/http/url.h"
#include "liveops/api/i_automated_navigation.h"
#include "liveops/player_journey.h"
#include "liveops/remote_actions.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/i_social_share.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "platform/orvane_platform.h"
#include "platform/pages/native_view_controller.h"
#include "platform/popups/live_ops_log.h"
#include "platform/popups/resource_manager.h"
#include "platform/service_url.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/page_looks.h"
#include "ui/screens/mainhub/i_hub_matches.h"

namespace liveops {

namespace {

// The address that opens another app.
std::string AddressOf(const platform::PopupAction& action) {
  std::string address = action.Scheme + "://" + action.Name;
  for (char before = '?'; const auto& [name, value] : action.Metadata)
    address += std::exchange(before, '&') + http::PercentEncoded(name) + "=" + http::PercentEncoded(value);
  return address;
}

// Follows the link of a popup's button.
void ExecutePopupAction(const ui::ClientServices& services, const platform::PopupAction& action) {
  // The scheme popuptool marks links into the game itself. Other schemes are opened as addresses
  // by the device.
  if (action.Scheme != "popuptool") {
    device::MakeAddressOpener()->Open(AddressOf(action));
    return;
  }
  if (action.Name == "invitefriend") return services.SocialShare->ShareFriendBattleInvite();
  // Navigation takes a single target: the value of the first metadata entry, whatever its name, or
  // empty text if there is none.
  const auto target = action.Metadata.begin();
  services.AutomatedNavigation->Execute({action.Name, target == action.Metadata.end() ? "" : target->second});
}

// Returns the player's own folder for these tools. Files that used to be shared by all players of the device
// move to the folder of the first player who needs them.
std::filesystem::path FilesOf(const metagame::MetagamePlayerCache& player) {
  const std::filesystem::path data = core::Folders::Data(),
                              own = data / "players" / player.PublicId() / "liveops";
  // Collects failures instead of throwing. A shared file that doesn't exist is normal here, and
  // its failed move is ignored.
  std::error_code error;
  std::filesystem::create_directories(own, error);
  for (const char* name : {"_popuptool", "offers", "pj_ConfirmActionFile.bin", "pj_ActionExecutedList.bin"})
    if (!std::filesystem::exists(own / name, error)) std::filesystem::rename(data / name, own / name, error);
  return own;
}

void ReportPromotionalLink(const ui::ClientServices& services) {
  const std::string link =
      services.ExternalRequestHandler->PromotionalEventRequestHandler->ConsumePromotionalEventRequest();
  // An empty link means that there is nothing to report.
  if (!link.empty()) services.Analytics->OpenedPromotionalDeepLink(link);
}

}  // namespace

std::function<void()> LiveopsSendStartupAnalyticsWrapper::GetCompletionCallbackForModule(
    LiveopsModuleType module) {
  // Registers the module as not started, so that it counts towards completion from now on. The
  // callback shares ownership of the tracker, which therefore lives as long as a callback does.
  _modulesStartupState.emplace_back(module, false);
  return [self = shared_from_this(), module] { self->OnModuleStartupComplete(module); };
}

void LiveopsSendStartupAnalyticsWrapper::OnModuleStartupComplete(LiveopsModuleType module) {
  // The link that started the game is reported only now, because journeys may count its campaign.
  if (_services && module == LiveopsModuleType::PlayerJourney) ReportPromotionalLink(*_services);
  // The names are collected anew on each call, but sent only by the call that finds the whole list
  // started. With PopupTool and RemoteActions done, a call for PlayerJourney turns the last flag
  // and sends all three names.
  std::vector<std::string> modules;
  bool areAllThere = true;
  for (auto& [known, hasStarted] : _modulesStartupState) {
    hasStarted = hasStarted || known == module;
    areAllThere = areAllThere && hasStarted;
    modules.emplace_back(core::Name(known));
  }
  // The order of the tests matters: the flag is set only when the services exist and all modules
  // have started. Later callbacks then find it set and send nothing.
  if (!_services || !areAllThere || std::exchange(_analyticsSent, true)) return;
  _services->Analytics->SendLiveopsModulesStartupComplete(modules);
}

// Expects services and a blocker that aren't null, since both are used without a test. The offer
// seller is passed on to the popup tool.
RudaraLiveopsTools::RudaraLiveopsTools(const ui::Services& services,
                                       std::shared_ptr<platform::OfferSeller> popupOffers,
                                       std::shared_ptr<IPopupBlocker> popupBlocker)
    : _services(services), _popupBlocker(std::move(popupBlocker)) {
  const auto& settings = services->Configuration->RemoteConfiguration().LiveopsToolsConfiguration;
  // These settings are static and shared by the tools, so they are set before any tool is created.
  platform::LiveOpsLog::IsEnabled = settings.LogsEnabled;
  platform::LiveOpsLog::GameId = settings.LiveopsGameId;
  // The default address for popups, rules and journeys alike. Rules and journeys can still replace
  // it with a URL from their own settings.
  const std::string address = settings.ApiURL.empty()
                                  ? platform::ServiceUrl(platform::PlatformServiceHosts().LiveopsHost)
                                  : settings.ApiURL;
  const auto language = [] { return ui::Localization::GetSelectedLanguageId(); };
  const std::filesystem::path folder = FilesOf(*services->Caches->PlayerCache);
  const auto& ownPlatform = services->OrvanePlatform;
  const auto events = std::make_shared<platform::PopupEvents>("popuptool:", "2.3.0-alpha.2",
                                                              ownPlatform ? ownPlatform->Analytics : nullptr);
  const auto service = std::make_shared<platform::ApiClient>(
      address, services->Caches->PlayerCache->PublicId(), settings.LiveopsGameId);
  platform::PopupProfile profile{
      .events = events,
      .folder = folder,
      .service = service,
      .resources = core::Make<platform::ResourceManager>(events, service, folder, language),
      .seller = std::move(popupOffers)};

  // No field keeps the tracker; the callbacks handed to the modules hold it after the constructor
  // ends.
  const auto startup = std::make_shared<LiveopsSendStartupAnalyticsWrapper>(services);
  // These callbacks can be called after the session or these tools have gone. They therefore test
  // their reference first: a button then does nothing, and popups may not show.
  platform::PTConfig config{.callToAction =
                                [services](const platform::PopupAction& action) {
                                  if (services) ExecutePopupAction(*services, action);
                                },
                            .mayShowPopups = [self = core::Ref<const RudaraLiveopsTools>(
                                                  this)] { return self && self->MayShowPopups(); },
                            .getCurrentLanguageId = language,
                            .onReady = startup->GetCompletionCallbackForModule(LiveopsModuleType::PopupTool)};
  const configuration::LiveopsConfig& pages = services->ClientConfig->Config().Liveops;
  const bool isNative = pages.useNativeRenderer;
  config.gameSchemes = pages.gameSchemes;
  platform::ObservabilityToolsWrapper::AddSessionProperty("popup-tool-renderer",
                                                          isNative ? "native" : "webview");
  // Set only for the native renderer; otherwise the field keeps its default. It has to be filled
  // in before the config is moved into the popup tool.
  if (isNative) config.webViewController = core::Make<platform::NativeViewController>(ui::GamePageLooks());
  _popupTool = core::Make<platform::PopupTool>(std::move(profile), std::move(config));
  _remoteActions =
      CreateRemoteActions(services, address, _popupTool,
                          startup->GetCompletionCallbackForModule(LiveopsModuleType::RemoteActions));
  _playerJourney =
      CreatePlayerJourney(services, address, folder, _popupTool,
                          startup->GetCompletionCallbackForModule(LiveopsModuleType::PlayerJourney));
  // Without a working journey, no startup callback for it can be counted on to report the link, so
  // it is reported at once. Otherwise OnModuleStartupComplete does it, or OnJourneysAway if the
  // sync fails.
  if (!_playerJourney || !_playerJourney->IsInitialized()) ReportPromotionalLink(*services);
  if (!_playerJourney) return;
  _playerJourney->OnSyncComplete.Add<&RudaraLiveopsTools::UpdateEventsTab>(this);
  _playerJourney->OnSyncFailed.Add<&RudaraLiveopsTools::OnJourneysAway>(this);
}

void RudaraLiveopsTools::OnJourneysAway() {
  if (_services) ReportPromotionalLink(*_services);
}

void RudaraLiveopsTools::Dispose() {
  // The journey goes first, because its profile holds a plain pointer to the popup tool. The tool
  // itself is released last.
  _playerJourney = nullptr;
  // The field is emptied before the rules are disposed of, so a call that comes back here
  // meanwhile finds no rules.
  if (const auto rules = std::exchange(_remoteActions, nullptr)) rules->Dispose();
  _popupTool = nullptr;
}

void RudaraLiveopsTools::UpdateEventsTab(const platform::PlayerJourneyState& state) {
  if (_services && _services->Mailbox) _services->Mailbox->UpdateEventsTab(JourneyStatesOf(state));
}

// `Matches` may still be null: the session creates it after these tools.
bool RudaraLiveopsTools::MayShowPopups() const {
  // Each condition guards the next: the services are tested before Matches is read, and Matches
  // before it is asked.
  return !_popupBlocker->IsBlocked() && _services && _services->Matches && !_services->Matches->IsAway();
}

// An open popup stays, unless the player is leaving for a match to which somebody else has called them.
void RudaraLiveopsTools::BlockPopups() {
  _popupBlocker->BlockPopups();
  if (_popupTool && _services->Matches && _services->Matches->IsAway()) _popupTool->HidePopup();
}

void RudaraLiveopsTools::UnblockPopups() {
  // The blocker is released before the retry, because MayShowPopups answers false while it is on.
  _popupBlocker->UnblockPopups();
  if (_popupTool) _popupTool->RetryPopups();
}

void RudaraLiveopsTools::SetToolsActive(bool active) {
  if (active) {
    // Lifts only the block that the deactivation set. If popups were blocked before it, the flag
    // is false and they stay blocked for whoever did that.
    if (_onPauseRestorePopupBlocker) _popupBlocker->UnblockPopups();
    if (_playerJourney && !_playerJourney->IsNetworkAvailable()) _playerJourney->EnableApiRequests();
    return;
  }
  // Has to be read before BlockPopups below, after which the blocker would no longer show the
  // earlier state.
  _onPauseRestorePopupBlocker = !_popupBlocker->IsBlocked();
  // Hides the popup explicitly, because BlockPopups leaves an open one in place unless the player
  // is away for a match.
  if (_popupTool) _popupTool->HidePopup();
  BlockPopups();
  if (_playerJourney) _playerJourney->DisableApiRequests();
}

void RudaraLiveopsTools::OnApplicationPause(bool pause) {
  const auto& settings = _services->Configuration->RemoteConfiguration().LiveopsToolsConfiguration;
  // Pausing deactivates the tools and resuming activates them, hence the negation. With the
  // setting off, neither has an effect on them.
  if (settings.PauseOnApplicationPause) SetToolsActive(!pause);
}

}  // namespace liveops
