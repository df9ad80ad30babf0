/*
 * Connects three sources of cross promotion: triggers from an event source, direct calls by the
 * game, and installs listed by the web service. A trigger first fetches its click link, then shows
 * the popup and confirms the action; the popup's later delivery and click look up that link by
 * popup id and continue as a view and a click. Links and installs are held in maps that are
 * mirrored to JSON files, so they outlast a restart. Installs are refreshed when the application
 * returns to the foreground, when an install event was sent and when the tracking status is
 * resolved.
 */
#include "platform/links/cross_promo_service.h"

#include "engine/core/guard.h"
#include "foundation/values/generators.h"
#include "platform/links/deep_link_service.h"
#include "platform/modules/file_persistency.h"

namespace platform {

namespace {

// These are also the file names, without ".json". Renaming one abandons what devices have stored
// under it.
constexpr const char *kInstallEvents = "install_events_cache", *kLinksByCampaign = "click_links_cache",
                     *kLinksByPopup = "click_links_by_popup_id_cache";

// Keeps empty values out of the analytics and log parameters.
std::string OrUnknown(const std::string& text) { return text.empty() ? "unknown" : text; }

AnalyticsParameters About(const CrossPromoClickLink& link) {
  return {{"click_link_id", OrUnknown(link.Id)}, {"campaign_id", OrUnknown(link.CampaignId)}};
}

AnalyticsParameters AboutTarget(const CrossPromoClickLink& link) {
  AnalyticsParameters about = About(link);
  about["target_tenant_id"] = OrUnknown(link.TargetTenantId);
  return about;
}

// Puts the failed step before its cause, as in "Failed to list installs from deep link: Status
// Code: 500, Error: ".
template <class T>
Result<T> Failure(const std::string& what, const std::string& reason) {
  return Result<T>::Error(core::Error(what + ": " + reason));
}

}  // namespace

// Load needs the logger and the folder, so _services and _folder must stay declared before the
// maps in the class.
CrossPromoService::CrossPromoService(Services services, std::filesystem::path folder,
                                     std::shared_ptr<ICrossPromoEventSource> eventSource,
                                     std::shared_ptr<ICrossPromoActionDelegate> actionDelegate)
    : _services(std::move(services)),
      _folder(std::move(folder)),
      _api(_services.NetworkClient),
      _actionDelegate(std::move(actionDelegate)),
      _installEvents(Load<InstallEvents>(kInstallEvents)),
      _linksByCampaign(Load<ClickLinks>(kLinksByCampaign)),
      _linksByPopup(Load<ClickLinks>(kLinksByPopup)) {
  _services.Logger->WithPrefix("[CrossPromo]");
  // Links may have expired while the game wasn't running, so they are dropped before any event can
  // look them up.
  RemoveExpired(_linksByCampaign, kLinksByCampaign);
  RemoveExpired(_linksByPopup, kLinksByPopup);
  SetEventSource(std::move(eventSource));
  if (_services.Application) {
    _services.Application->ApplicationEnteredForeground.Add<&CrossPromoService::UpdateInstalls>(this);
    _services.Application->ApplicationEnteredForeground.Add<&CrossPromoService::UpdateInstalledApps>(this);
  }
  if (_services.DeepLink)
    _services.DeepLink->OnInstallEventSent.Add<&CrossPromoService::UpdateInstalls>(this);
  // Dispose doesn't withdraw this callback, which is why it tests its reference before use. It
  // makes up for the refreshes that UpdateInstalls skips while the status is pending.
  _services.TrackingTransparency->OnStatusResolved([self = core::Ref<CrossPromoService>(this)](auto) {
    if (self) self->UpdateInstalls();
  });
  // Fills the list at once, because otherwise IsTargetAppInstalled would answer false until the
  // next return to the foreground.
  UpdateInstalledApps();
}

// Undoes the subscriptions of the constructor. Clearing the delegate also stops a promotion under
// way at its next step that needs one. The application's events come last because of the early
// return; anything added below it would be skipped without an application.
void CrossPromoService::Dispose() {
  SetEventSource(nullptr);
  _actionDelegate = nullptr;
  if (_services.DeepLink)
    _services.DeepLink->OnInstallEventSent.Remove<&CrossPromoService::UpdateInstalls>(this);
  if (!_services.Application) return;
  _services.Application->ApplicationEnteredForeground.Remove<&CrossPromoService::UpdateInstalls>(this);
  _services.Application->ApplicationEnteredForeground.Remove<&CrossPromoService::UpdateInstalledApps>(this);
}

void CrossPromoService::SetEventSource(std::shared_ptr<ICrossPromoEventSource> eventSource) {
  // Unsubscribing from the old source first means that passing the same source again doesn't
  // handle its events twice.
  if (_eventSource) {
    _eventSource->OnCrossPromoTriggered.Remove<&CrossPromoService::OnTriggered>(this);
    _eventSource->OnPopupDelivered.Remove<&CrossPromoService::HandlePopupDelivered>(this);
    _eventSource->OnPopupClicked.Remove<&CrossPromoService::HandlePopupClicked>(this);
  }
  _eventSource = std::move(eventSource);
  if (!_eventSource) return;
  _eventSource->OnCrossPromoTriggered.Add<&CrossPromoService::OnTriggered>(this);
  _eventSource->OnPopupDelivered.Add<&CrossPromoService::HandlePopupDelivered>(this);
  _eventSource->OnPopupClicked.Add<&CrossPromoService::HandlePopupClicked>(this);
}

void CrossPromoService::Report(const std::string& event, const AnalyticsParameters& parameters) const {
  // Without analytics the event is dropped silently.
  if (_services.Analytics) _services.Analytics->SendEvent(event, parameters);
}

// ---- What the device remembers ----

template <class Map>
Map CrossPromoService::Load(const char* name) const {
  // A missing file gives an empty map without a log entry, an unreadable one gives an empty map
  // and an error. The unreadable file stays on the disk until the next Save under that name.
  try {
    return FilePersistency(_folder / (std::string(name) + ".json")).Read<Map>().value_or(Map());
  } catch (const std::exception& error) {
    _services.Logger->LogError(error, "Failed to read cache file; corrupted data discarded and cache reset.");
    return {};
  }
}

template <class Map>
void CrossPromoService::Save(const char* name, const Map& map) const {
  // A failure is only logged: the map in memory stays in use, and the next Save writes it in full
  // again.
  try {
    std::filesystem::create_directories(_folder);
    FilePersistency(_folder / (std::string(name) + ".json")).Write(map);
  } catch (const std::exception& error) {
    _services.Logger->LogError(error, "Failed to save cache file due to IO error.");
  }
}

void CrossPromoService::RemoveExpired(ClickLinks& links, const char* name) const {
  // The number of erased links decides whether to write, so the file is left alone if nothing has
  // expired.
  if (std::erase_if(links, [](const auto& link) { return link.second.IsExpired(); })) Save(name, links);
}

void CrossPromoService::ClearCache() {
  // _installs is a copy of the values in _installEvents, so both must be emptied together.
  // Listeners aren't told, and the ids of promoted actions are kept.
  _installEvents.clear();
  _linksByCampaign.clear();
  _linksByPopup.clear();
  _installs.clear();
  Save(kInstallEvents, _installEvents);
  Save(kLinksByCampaign, _linksByCampaign);
  Save(kLinksByPopup, _linksByPopup);
}

platform::Device CrossPromoService::Device() const {
  return platform::Device::Describe(*_services.DeviceInfo, *_services.TrackingTransparency);
}

// ---- Links and campaigns ----

std::optional<CrossPromoClickLink> CrossPromoService::GetClickLink(const std::string& campaignId) {
  // Looks first among links made for the campaign, then among those of popups, last among those
  // that led to installs. Expired links are removed from the first two only, so a link from an
  // install can be returned after its expiry.
  RemoveExpired(_linksByCampaign, kLinksByCampaign);
  RemoveExpired(_linksByPopup, kLinksByPopup);
  if (const auto own = _linksByCampaign.find(campaignId); own != _linksByCampaign.end()) return own->second;
  for (const auto& [popupId, link] : _linksByPopup)
    if (link.CampaignId == campaignId) return link;
  for (const auto& [id, install] : _installEvents)
    if (const auto& link = install.SourceCrossPromoClickLink; link && link->CampaignId == campaignId)
      return link;
  return std::nullopt;
}

core::Task<Result<CrossPromoClickLink>> CrossPromoService::GenerateClickLink(
    std::string campaignId, std::map<std::string, std::string> metadata, int64_t expiresInSeconds) {
  RemoveExpired(_linksByCampaign, kLinksByCampaign);
  // A known link is returned as it is; the metadata and the lifetime passed in this call are then
  // ignored.
  if (const auto known = _linksByCampaign.find(campaignId); known != _linksByCampaign.end())
    co_return known->second;
  const CreateCrossPromoClickLinkRequest request{.CampaignId = campaignId,
                                                 .Metadata = std::move(metadata),
                                                 .ExpiresInSeconds = expiresInSeconds,
                                                 .SourceDevice = Device()};
  const Result<CrossPromoClickLink> link = co_await _api.CreateCrossPromoClickLink(request);
  if (!link.IsSuccessful())
    co_return Failure<CrossPromoClickLink>("Failed to create cross promo click link",
                                           link.Exception()->what());
  // Stored only after success, so a failed request leaves nothing behind and the next call asks
  // again.
  _linksByCampaign[campaignId] = link.Value();
  Save(kLinksByCampaign, _linksByCampaign);
  co_return link;
}

core::Task<Result<CrossPromoCampaign>> CrossPromoService::CreateCampaign(
    CreateCrossPromoCampaignRequest campaign) {
  const Result<CrossPromoCampaign> created = co_await _api.CreateCrossPromoCampaign(campaign);
  // The failure is logged here and also returned to the caller.
  if (!created.IsSuccessful())
    _services.Logger->LogError("Failed to create campaign: {0}", {created.Exception()->what()});
  co_return created;
}

// ---- Installs ----

void CrossPromoService::UpdateInstalledApps() {
  // Replaces the whole list, so that games uninstalled in the meantime disappear from it.
  _installedApps = _services.DeviceInfo->FetchInstalledOrvaneApps();
}

bool CrossPromoService::IsTargetAppInstalled(const CrossPromoClickLink& link) const {
  if (link.TargetTenantId.empty()) {
    _services.Logger->LogError(
        "Invalid target tenant id", {},
        {{"click_link_id", OrUnknown(link.Id)}, {"campaign_id", OrUnknown(link.CampaignId)}});
    return false;
  }
  // The project is what precedes the first colon: "harbor:ios" gives "harbor". Without a colon,
  // find returns npos and the whole id is used.
  const std::string projectId = link.TargetTenantId.substr(0, link.TargetTenantId.find(':'));
  return std::ranges::find(_installedApps, projectId, &OrvaneApp::ProjectId) != _installedApps.end();
}

core::Connection CrossPromoService::OnCrossPromoInstall(
    std::function<void(const std::vector<InstallEvent>&)> listener) {
  // The listener gets a copy, so the list it reads stays intact even if it calls something that
  // changes _installs. It is called before it is added, and not at all while the list is empty.
  if (!_installs.empty()) listener(std::vector(_installs));
  return _installed.Add(std::move(listener));
}

// The service isn't asked before the player has decided whether they may be tracked.
void CrossPromoService::UpdateInstalls() {
  // The result of the task isn't needed here, because TakeInstalls passes the installs on to the
  // listeners.
  if (_services.TrackingTransparency->Status() != TrackingTransparencyStatus::Pending)
    FetchInstalls().Forget();
}

core::Task<Result<std::vector<InstallEvent>>> CrossPromoService::FetchInstalls() {
  const platform::Device device = Device();
  const auto installs = co_await _api.ListInstalls(device);
  // After a failure the installs known so far are kept, and listeners aren't called.
  if (!installs.IsSuccessful()) {
    _services.Logger->LogWarning("Installs refresh failed; cross-promo data may be stale.");
    co_return Failure<std::vector<InstallEvent>>("Failed to list installs from deep link",
                                                 installs.Exception()->what());
  }
  // An empty answer forgets all installs. Any other answer is merged, so an install that it lacks
  // stays known.
  if (installs.Value().empty()) _installEvents.clear();
  TakeInstalls(installs.Value());
  co_return _installs;
}

void CrossPromoService::TakeInstalls(const std::vector<InstallEvent>& installs) {
  // Only installs that came from a click link count as promoted. Keying by id makes a repeated
  // install replace its entry instead of adding a second one.
  for (const InstallEvent& install : installs)
    if (install.SourceCrossPromoClickLink) _installEvents[install.Id] = install;
  // Rebuilt from the map to keep its order.
  _installs.clear();
  for (const auto& [id, install] : _installEvents) _installs.push_back(install);
  Save(kInstallEvents, _installEvents);
  // Runs after every refresh that leaves at least one install, also if nothing is new, so
  // listeners must cope with repetition.
  if (!_installs.empty()) _installed(std::vector(_installs));
}

core::Task<Result<InstallEvent>> CrossPromoService::SimulateTargetInstallEvent(CrossPromoClickLink link) {
  const char* const failure = "Failed to simulate target install event";
  // Requesting the short address stands for the player's click and must come before the install.
  // Only its error matters; the content of the answer is ignored.
  NetworkRequest click{.Method = HTTPMethod::Get, .Url = link.ShortUrl};
  const auto clicked = co_await _services.NetworkClient->SendRequestAsync<std::string>(std::move(click));
  if (clicked.Error) co_return Failure<InstallEvent>(failure, clicked.Error->Message);
  foundation::GuidGenerator ids;
  // The install is reported in the name of the advertised game, with new ids for account and
  // install at each call, so that repeated simulations count as different players.
  const CreateInstallEventRequest request{
      .TenantId = link.TargetTenantId,
      .AccountId = ids.GenerateId(),
      .Device = Device(),
      .InstallInfo = {.InstallId = ids.GenerateId(),
                      .BundleId = "com.orvaneworks." + link.TargetTenantId,
                      .AppVersion = "1.0.0",
                      .BuildNumber = "77",
                      .Timestamp = core::DateTime::Now().UnixSeconds()}};
  const Result<InstallEvent> install = co_await _api.CreateInstallEvent(request);
  if (!install.IsSuccessful()) co_return Failure<InstallEvent>(failure, install.Exception()->what());
  // Treated like a listed install: it is stored and announced to listeners, provided that it
  // carries a click link.
  TakeInstalls({install.Value()});
  co_return install;
}

// ---- Promotions that journeys bring ----

// Journeys repeat a promotion until it is confirmed, so one that is under way is ignored.
void CrossPromoService::OnTriggered(const CrossPromoTrigger& trigger) {
  // The insertion fails if the id is already present, which ignores the repetition. The id is
  // erased when Promote has finished, whether or not the popup was shown, so a later repetition
  // gets another try.
  if (_beingPromoted.insert(trigger.ActionId).second)
    Promote(trigger).Then(this,
                          [this, id = trigger.ActionId](const core::Task<>&) { _beingPromoted.erase(id); });
}

// Takes the trigger by value because the coroutine outlives the event that passed it.
core::Task<> CrossPromoService::Promote(CrossPromoTrigger trigger) {
  IPlatformLogger& logger = *_services.Logger;
  // An action whose popup was shown but not confirmed comes back as a new trigger. It then skips
  // this block and only repeats the confirmation, so the player doesn't see the popup twice.
  if (!_promoted.contains(trigger.ActionId)) {
    Report("cross-promo:triggered", {{"click_link_id", trigger.ClickLinkId},
                                     {"popup_id", trigger.PopupId},
                                     {"action_id", trigger.ActionId}});
    // The link must be known before the popup appears, because the handlers of delivery and click
    // find it by popup id and do nothing without it.
    const bool hasLink = co_await UpdateClickLink(trigger.ClickLinkId, trigger.PopupId);
    if (!hasLink) {
      logger.LogError("Failed to update click link for popup '{0}', skipping popup display",
                      {trigger.PopupId});
      co_return;
    }
    // The local copy keeps the delegate alive while the popup is awaited, even if
    // SetActionDelegate or Dispose replaces it.
    const auto screen = _actionDelegate;
    if (!screen) {
      logger.LogWarning("No action delegate is set, so popup {0} for action {1} cannot be shown",
                        {trigger.PopupId, trigger.ActionId});
      co_return;
    }
    const bool isShown = co_await screen->ShowPopup(trigger.PopupId);
    if (!isShown) {
      logger.LogError("Failed to show popup: {0}, action confirmation skipped", {trigger.PopupId});
      co_return;
    }
    // Marked only once the popup was really shown. The set isn't stored, so it starts empty with
    // each new service.
    _promoted.insert(trigger.ActionId);
  }
  // Read again, since the delegate may have been replaced or cleared while the popup was awaited.
  const auto planner = _actionDelegate;
  if (!planner) co_return;
  const bool isConfirmed = co_await planner->ConfirmAction(trigger.ActionId);
  if (!isConfirmed) logger.LogError("Failed to confirm action: {0}", {trigger.ActionId});
}

core::Task<bool> CrossPromoService::UpdateClickLink(std::string clickLinkId, std::string popupId) {
  RemoveExpired(_linksByPopup, kLinksByPopup);
  const auto known = _linksByPopup.find(popupId);
  // A popup can be given another link later, so the id must match too; otherwise the new link is
  // fetched and replaces the old one.
  if (known != _linksByPopup.end() && known->second.Id == clickLinkId) co_return true;
  const Result<CrossPromoClickLink> link = co_await _api.GetClickLinkById(clickLinkId);
  if (!link.IsSuccessful()) {
    _services.Logger->LogError("UpdateClickLinkByPopupId failed: {0}", {link.Exception()->what()});
    co_return false;
  }
  _linksByPopup[popupId] = link.Value();
  Save(kLinksByPopup, _linksByPopup);
  co_return true;
}

// The link's existence is a constant here because both callers return early if there is none.
static AnalyticsParameters AboutPopup(const std::string& popupId, const CrossPromoClickLink& link) {
  return {{"popup_id", popupId},
          {"click_link_exists", "true"},
          {"click_link_id", OrUnknown(link.Id)},
          {"campaign_id", OrUnknown(link.CampaignId)}};
}

void CrossPromoService::HandlePopupDelivered(const std::string& popupId) {
  // Expiry isn't checked here, so a popup still on display keeps its link unless another call has
  // removed it.
  const auto link = _linksByPopup.find(popupId);
  if (link == _linksByPopup.end()) return;  // the popup advertises nothing
  Report("cross-promo:popup-delivered", AboutPopup(popupId, link->second));
  OnView(link->second);
}

void CrossPromoService::HandlePopupClicked(const std::string& popupId) {
  const auto link = _linksByPopup.find(popupId);
  if (link == _linksByPopup.end()) return;
  Report("cross-promo:popup-clicked", AboutPopup(popupId, link->second));
  OnClick(link->second);
}

// ---- Views and clicks ----

void CrossPromoService::OnView(const CrossPromoClickLink& link) { TrackImpression(link).Forget(); }

// The link is copied into the coroutine, since the caller's reference may point into a map that
// changes during the request.
core::Task<> CrossPromoService::TrackImpression(CrossPromoClickLink link) {
  if (link.MMPViewUrl.empty()) {
    _services.Logger->LogWarning("The click link {0} has no address that counts views", {link.Id});
    co_return;
  }
  // Reported before the request, so the view is in the analytics even if the counting address
  // fails; a second event then tells of the failure.
  Report("cross-promo:view", AboutTarget(link));
  NetworkRequest view{
      .Method = HTTPMethod::Get,
      .Url = link.MMPViewUrl,
      .Options = PlatformNetworkingOptions{
          .RequestTimeoutInSeconds = 5, .ExponentialBackoffMaxAttempts = 3, .MaxRetryIntervalInSeconds = 2}};
  const auto answer = co_await _services.NetworkClient->SendRequestAsync<std::string>(std::move(view));
  if (!answer.Error) co_return;
  // Ensures that the log and the event carry a text even if the error has none.
  const std::string error = answer.Error->Message.empty() ? "Unknown error" : answer.Error->Message;
  _services.Logger->LogError("Impression tracking failed: {0}", {error},
                             {{"click_link_id", OrUnknown(link.Id)},
                              {"campaign_id", OrUnknown(link.CampaignId)},
                              {"status_code", answer.StatusCode}});
  AnalyticsParameters about = About(link);
  about["error"] = error;
  Report("cross-promo:view-failed", about);
}

void CrossPromoService::OnClick(const CrossPromoClickLink& link) {
  if (link.ShortUrl.empty()) {
    _services.Logger->LogWarning("The click link {0} leads nowhere", {link.Id});
    return;
  }
  // Reported before the address is opened, as that may take the player out of the game.
  Report("cross-promo:click", AboutTarget(link));
  core::Guarded("Opening a click link", [&] { _services.UrlOpener->OpenUrl(link.ShortUrl); });
}

}  // namespace platform
