#include "ui/screens/mainhub/hub_links.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "liveops/api/i_automated_navigation.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/model/matches/metagame_party_match_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_clients.h"
#include "ui/framework/loading_request.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/events/event_menu.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/social/friendly_match_popup.h"
#include "ui/screens/social/social_hub.h"
#include "ui/screens/tutorial/newcomer_guide.h"
#include "ui/support/customer_support.h"

namespace ui {

using metagame::ClubDeepLinkResult;
using metagame::ClubInfoDeepLinkGate;

HubLinks::HubLinks(const HubRef& hub) : _hub(hub), _challenges(core::Make<FriendChallenges>(hub)) {
  Listen().Forget();
}

// Links wait while a newcomer is being guided, because the guide may leave this hub for the first match.
core::Task<> HubLinks::Listen() {
  const Services services = _hub->Services;
  while (NewcomerGuide::IsNeeded(services)) co_await core::Delay(0);
  metagame::ExternalRequestHandler& requests = *services->ExternalRequestHandler;
  requests.DeepLinkNavigationRequest.Add<&HubLinks::OnDeepLinkNavigationRequest>(this);
  requests.ConsumePendingLink();
  requests.ClubInfoRequestHandler->ClubInfoRequested.Add<&HubLinks::TryPresentRequestedClubInfo>(this);
  TryPresentRequestedClubInfo();
  JoinPartyMatch();
  requests.FriendInviteRequestHandler->InviteReceived.Add<&HubLinks::OnFriendInvite>(this);
  if (!services->HubRequests->NextPlace && requests.FriendInviteRequestHandler->HasPendingInvite())
    OnFriendInvite();

  metagame::MetagameClubCache& clubs = *services->Caches->ClubCache;
  clubs.PendingInvitationsChanged.Add<&HubLinks::OnInvitationsChanged>(this);
  if (services->Clients && !clubs.IsInAClub()) services->Clients->Club->GetInvitations().Forget();
}

void HubLinks::OnInvitationsChanged() { _hub->Home->Popups().TryPresentDeferredTriggers(); }

// Links into the menus

static bool CloseWhatCovers(MainHubViewController& hub) {
  if (!hub.Presenting()) return false;
  hub.DismissPresentedViewController(true);
  hub.ToggleVisibility(true, true);
  return true;
}

// Waits until the player neither searches for a match nor plays one. A search ends by itself, because
// following a link puts the game into the background.
core::Task<> HubLinks::AwaitHome() {
  while (_hub->Services->Matches->IsAway()) co_await core::Delay(0);
  support::DefaultCustomerSupport::Close();
}

core::Task<> HubLinks::FollowWhenHome(metagame::NavigationData place) {
  const Services services = _hub->Services;
  co_await AwaitHome();
  try {
    if (CloseWhatCovers(*_hub->Hub)) _hub->Hub->Show(MainHubTab::MainMenu);
    services->AutomatedNavigation->Execute(place);
    services->Analytics->SendDeepLinkNavigationExecuted(place.Category, place.Target);
  } catch (const std::exception& error) {
    services->Analytics->SendDeepLinkNavigationFailed(place.Category, place.Target,
                                                      core::TypeName(typeid(error)), error.what());
    logging::Error(error, "A link to {category}/{target} couldn't be followed",
                   {place.Category, place.Target});
  }
}

// The list of friends handles the invitation.
core::Task<> HubLinks::ShowFriendsWhenHome() {
  const auto invites = _hub->Services->ExternalRequestHandler->FriendInviteRequestHandler;
  co_await AwaitHome();
  if (!invites->HasPendingInvite()) co_return;  // the list was open, and has handled it
  CloseWhatCovers(*_hub->Hub);
  _hub->Hub->Show(MainHubTab::Social, [hub = _hub] {
    hub->Hub->GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::Friends);
  });
}

// Clubs

static metagame::ClubInfoRequest Consume(const HubContext& hub, ClubDeepLinkResult result) {
  const Services& services = hub.Services;
  metagame::ClubInfoRequest request =
      *services->ExternalRequestHandler->ClubInfoRequestHandler->ConsumeRequest();
  services->Analytics->ClubDeepLinkOpened(request.ClubId, request.SharedBy,
                                          services->Caches->PlayerCache->PublicId(), core::Name(result));
  return request;
}

void HubLinks::TryPresentRequestedClubInfo() {
  const Services& services = _hub->Services;
  if (_isWaitingToPresentClubInfo ||
      !services->ExternalRequestHandler->ClubInfoRequestHandler->HasPendingRequest())
    return;
  const ClubDeepLinkResult result = ClubInfoDeepLinkGate::Evaluate(
      services->Configuration->RemoteConfiguration().ClubInviteLinkConfiguration.Enabled,
      _hub->Hub->GetViewControllerByType<SocialHubViewController>()->AreClubsAvailable(),
      services->Caches->PlayerCache->IsReengagementWelcomeBackCharacter());
  if (result == ClubDeepLinkResult::Opened)
    PresentRequestedClubInfoWhenHubIsFree().Forget();
  else
    Consume(*_hub, result);
}

core::Task<> HubLinks::PresentRequestedClubInfoWhenHubIsFree() {
  _isWaitingToPresentClubInfo = true;
  while (!IsHubFreeForClubInfo()) co_await core::Delay(0);
  _isWaitingToPresentClubInfo = false;
  const metagame::ClubInfoRequest request = Consume(*_hub, ClubDeepLinkResult::Opened);
  CloseWhatCovers(*_hub->Hub);
  OpenRequestedClubInfo(request).Forget();
}

// Shows the loading screen, except while another screen asks the player something, such as whether to
// download champions.
core::Task<> HubLinks::OpenRequestedClubInfo(metagame::ClubInfoRequest request) {
  const auto loading = std::make_shared<LoadingRequest>(_hub->Services->Wireframe, "club_info_deeplink");
  _clubInfoLoading = loading;
  const core::Connection uncovering =
      _hub->Hub->ViewControllerPresented.Add([&](const ViewController&) { loading->Hide(); });
  const core::Task<bool> champions = _hub->Hub->EnsureRemoteCharactersReadyAsync();
  if (!co_await champions) co_return;
  loading->Show();
  const core::Task<> showing = ShowClub(*_hub, request.ClubId, "DeepLink", request.SharedBy);
  co_await showing;
}

// True if the screen over the hub keeps a club's popup from opening. The popup may replace an event's menu or
// another club's popup, unless the player is busy there.
static bool IsBlocked(const MainHubViewController& hub) {
  const ViewController::Pointer& shown = hub.PresentedViewController();
  const bool isReplaceable = dynamic_cast<const ClubInfoPopupViewController*>(shown.get()) ||
                             dynamic_cast<const IEventMenuViewController*>(shown.get());
  return ClubInfoDeepLinkGate::IsBlockingPresentation(shown != nullptr, isReplaceable,
                                                      shown && shown->Presenting());
}

bool HubLinks::IsHubFreeForClubInfo() const {
  const MainHubViewController& hub = *_hub->Hub;
  return ClubInfoDeepLinkGate::IsHubFree(
      {.isHubPresenting = IsBlocked(hub),
       .isCurrentTabPresenting = hub.ShownViewController()->Controller().Presenting(),
       .hasEnqueuedViewControllers = !hub.EnqueuedViewControllers().empty(),
       .isGatingTabOnRemoteCharacters = hub.IsAnyTabPending(),
       .isLoadingClubInfo = !_clubInfoLoading.expired(),
       .isMainMenuBusy = _hub->Home->IsBusyPresenting()});
}

core::Task<> ShowClub(const HubContext& hub, std::string clubId, std::string_view location,
                      std::string sharedBy) {
  core::Task<> tabShown;
  {
    const core::CompletionSource<> source;
    tabShown = source.GetTask();
    hub.Hub->Show(MainHubTab::Social, [source] { source.Complete(); });
  }
  co_await tabShown;
  const auto builder = core::Make<ClubInfoPopupBuilder>(hub.Services);
  const auto opening = builder->OpenPopup(hub.Hub, {std::move(clubId), location, std::move(sharedBy)});
  co_await opening;
}

// Party matches. One that can't be joined is forgotten, or popups would wait for it for ever.

void HubLinks::JoinPartyMatch() {
  auto info = _hub->Services->ExternalRequestHandler->PartyMatchRequestHandler->ConsumePartyMatchInfo();
  if (!info) return;
  if (const auto* config = _hub->Services->Configs->PartyMatchConfig->GetConfig(info->ConfigName))
    info->PartyMatchConfig = std::make_shared<metagame::PartyMatchConfig>(*config);
  if (info->IsValid()) EnterMatchmaking(*_hub, MatchSearch::OfParty(_hub->Services, *info)).Forget();
}

}  // namespace ui
