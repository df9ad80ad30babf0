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
#include "ui/screens/mainhub/popups/main_hub_requests.h"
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

static ClubDeepLinkResult EvaluateClubInfoRequest(const HubContext& hub) {
  return ClubInfoDeepLinkGate::Evaluate(
      hub.Services->Configuration->RemoteConfiguration().ClubInviteLinkConfiguration.Enabled,
      hub.Hub->GetViewControllerByType<SocialHubViewController>()->AreClubsAvailable(),
      hub.Services->Caches->PlayerCache->IsReengagementWelcomeBackCharacter());
}

void MakeWayForLinks(const HubContext& hub) {
  const Services& services = hub.Services;
  const metagame::ExternalRequestHandler& links = *services->ExternalRequestHandler;
  std::optional<HubPlace>& place = services->HubRequests->NextPlace;
  if (NewcomerGuide::IsNeeded(services)) return;
  if (links.HasPendingLink() || links.PartyMatchRequestHandler->HasPendingPartyMatch()) {
    place.reset();
    return;
  }
  const bool showsClub =
      links.ClubInfoRequestHandler->HasPendingRequest() &&
      ClubInfoDeepLinkGate::ShouldStartOnSocialTab(
          EvaluateClubInfoRequest(hub), MainMenuViewController::State() == LifecycleState::ColdStart,
          !place.has_value(), hub.Hub->AreRemoteCharactersReady());
  if (showsClub || links.FriendInviteRequestHandler->HasPendingInvite()) place = {MainHubTab::Social};
}

// Links wait while a newcomer is being guided, because the guide may leave this hub for the first match.
core::Task<> HubLinks::Listen() {
  const Services services = _hub->Services;
  while (NewcomerGuide::IsNeeded(services)) co_await core::Delay(0);
  metagame::ExternalRequestHandler& requests = *services->ExternalRequestHandler;
  JoinPartyMatch().Forget();  // first, because other links wait for that match
  FollowMenuLinks().Forget();
  requests.ClubInfoRequestHandler->ClubInfoRequested.Add<&HubLinks::TryPresentRequestedClubInfo>(this);
  TryPresentRequestedClubInfo();
  requests.FriendInviteRequestHandler->InviteReceived.Add<&HubLinks::OnFriendInvite>(this);
  if (!services->HubRequests->NextPlace && requests.FriendInviteRequestHandler->HasPendingInvite())
    OnFriendInvite();

  metagame::MetagameClubCache& clubs = *services->Caches->ClubCache;
  clubs.PendingInvitationsChanged.Add<&HubLinks::OnInvitationsChanged>(this);
  if (services->Clients && !clubs.IsInAClub()) services->Clients->Club->GetInvitations().Forget();
}

void HubLinks::OnInvitationsChanged() { _hub->Home->Popups().TryPresentDeferredTriggers(); }

// The way to where a link leads

// While this exists, no popups open at home, where the link would close them unseen. Otherwise they would
// begin as soon as the link has closed whatever covers the home screen.
class OnTheWay {
 public:
  explicit OnTheWay(const HubContext& hub) : _popups(&hub.Home->Popups()) { _popups->FollowsLink = true; }
  OnTheWay(const OnTheWay&) = delete;
  ~OnTheWay() {
    if (_popups) _popups->FollowsLink = false;
  }

 private:
  const core::Ref<PopupSequence> _popups;
};

static bool CloseWhatCovers(MainHubViewController& hub) {
  if (!hub.Presenting()) return false;
  hub.DismissPresentedViewController(true);
  hub.DisplayScreens(true);  // the trophy road, for example, hides the tabs
  hub.ToggleVisibility(true, true);
  return true;
}

// Waits until the player neither looks for a match nor plays one. A search often ends by itself, because
// following a link puts the game into the background. If a match begins, this hub ends, and the next one
// follows the link.
core::Task<> HubLinks::AwaitHome() {
  while (_hub->Services->Matches->IsAway() || _hub->Home->Popups().FollowsLink) co_await core::Delay(0);
  support::DefaultCustomerSupport::Close();
}

// Begins the popups that have waited for a link, if the player is still at home.
void HubLinks::GreetIfHome() {
  const MainHubViewController& hub = *_hub->Hub;
  if (hub.IsShown(MainHubTab::MainMenu) && !hub.Presenting() && !_hub->Home->IsBusyPresenting())
    _hub->Home->Greet();
}

// Links into the menus

// Takes a link only once it can be followed. Until then it waits where it also outlasts a match and a restart.
core::Task<> HubLinks::FollowMenuLinks() {
  const auto links = _hub->Services->ExternalRequestHandler;
  while (true) {
    while (!links->HasPendingLink()) co_await core::Delay(0);
    co_await AwaitHome();
    {
      const OnTheWay way(*_hub);
      const core::Connection following = links->DeepLinkNavigationRequest.Add(
          [this](const metagame::NavigationData& place) { Follow(place); });
      links->ConsumePendingLink();
    }
    GreetIfHome();
  }
}

void HubLinks::Follow(const metagame::NavigationData& place) {
  const Services services = _hub->Services;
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
  const OnTheWay way(*_hub);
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
  const ClubDeepLinkResult result = EvaluateClubInfoRequest(*_hub);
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
  const OnTheWay way(*_hub);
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
       .hasPendingPartyMatch = _hub->Home->Popups().FollowsLink,  // only links to party matches take time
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

// Party matches

// Begins the search at home. A match that can't be joined is forgotten, or popups would wait for it for ever.
core::Task<> HubLinks::JoinPartyMatch() {
  auto info = _hub->Services->ExternalRequestHandler->PartyMatchRequestHandler->ConsumePartyMatchInfo();
  if (!info) co_return;
  if (const auto* config = _hub->Services->Configs->PartyMatchConfig->GetConfig(info->ConfigName))
    info->PartyMatchConfig = std::make_shared<metagame::PartyMatchConfig>(*config);
  if (info->IsValid()) {
    const OnTheWay way(*_hub);
    const core::Task<> match = EnterMatchmaking(*_hub, MatchSearch::OfParty(_hub->Services, *info));
    co_await match.Ended();  // if a match was played, this hub is gone by now
    match.Forget();
  }
  GreetIfHome();
}

}  // namespace ui
