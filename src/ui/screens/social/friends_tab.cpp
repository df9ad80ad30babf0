/*
 * Shows the friend list out of the caches, while network calls started here bring those caches up
 * to date. A change in the friends cache or the end of a load sets _isOutdated, and the next
 * OnUpdate turns that into one Show, which builds the view's content anew. Present connects the
 * observers and starts the first load; Dismiss drops the observers and cancels through _closed.
 * Following an invitation, linking Facebook and removing a friend are coroutines that run beside
 * this loop and wait for the server or the player.
 */
#include "ui/screens/social/friends_tab.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/time.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/i_social_share.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_client.h"
#include "metagame/social/metagame_white_label_client.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localization/name_in_sentence.h"
#include "ui/kit/popup/yes_no_popup.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/account/connect_account.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/reward_popups.h"
#include "ui/screens/profile/profile_hub.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/social/friend_requests_popup.h"
#include "ui/screens/social/friendly_match_popup.h"

namespace ui {

using metagame::PlayerOnlineStatus;

FriendsTabViewController::FriendsTabViewController(const HubRef& hub)
    : SocialHubTab(FriendsTabView::Create()), _hub(hub) {
  // These handlers are connected once per controller, whereas the observers in _observing are
  // connected by Present and dropped by Dismiss.
  FriendsTabView& view = TView();
  view.Updated.Add<&FriendsTabViewController::OnUpdate>(this);
  view.InviteClicked.Add<&FriendsTabViewController::OnInvite>(this);
  view.RequestsClicked.Add<&FriendsTabViewController::OnRequests>(this);
  view.FacebookClicked.Add<&FriendsTabViewController::OnFacebook>(this);
  view.FriendClicked.Add<&FriendsTabViewController::OnFriend>(this);
  view.PlayClicked.Add<&FriendsTabViewController::OnPlay>(this);
  view.RetryClicked.Add<&FriendsTabViewController::LoadFriends>(this);
}

void WhiteLabelFriendsTabViewController::Present() {
  const Services& services = _hub->Services;
  // The request is not awaited, so the tab opens without waiting for the server's answer.
  metagame::MetagameWhiteLabelClient(services->ClientQueue, services->Caches->PlayerCache)
      .ClearFriendMatches()
      .Forget();
  FriendsTabViewController::Present();
}

std::shared_ptr<FriendsTabViewController> CreateFriendsTabViewController(const HubRef& hub) {
  // Both classes are returned as the base type; they differ in the overridden Present and
  // OnFriend.
  if (hub->Services->Configuration->FeatureToggle.IsSocialOnlyFriends)
    return core::Make<WhiteLabelFriendsTabViewController>(hub);
  return core::Make<FriendsTabViewController>(hub);
}

LocalizedString FriendsTabViewController::GetName() const { return Localizer::Localize("friends"); }

void FriendsTabViewController::Present() {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // Observers are connected before the first load starts, so a change that the load makes to the
  // cache is not missed. The callback just sets a flag, because one load may change the cache
  // several times.
  _observing.push_back(
      caches.FriendsCache->AddCacheObserverCallback([this](const auto&) { _isOutdated = true; }));
  _observing.push_back(
      caches.PlayerCache->AddCacheObserverCallback([this](const auto&) { OnPlayerChanged(); },
                                                   /*addOnly=*/true));
  _observing.push_back(services->ExternalRequestHandler->FriendInviteRequestHandler->InviteReceived.Add(
      [this] { FollowInvite().Forget(); }));
  // Without a friends client the tab still shows what the caches hold. _loadsAgainAt then keeps
  // its initial infinity, so OnUpdate doesn't try to load either.
  const auto friends = services->Clients ? services->Clients->Friends : nullptr;
  // Must precede Show, which reads _loading: the initial value is a completed task, so an empty
  // cache would otherwise look loaded instead of loading.
  if (friends) LoadFriends();
  Show();
  if (!friends) return;
  friends->UpdateFriendRequestsList(_closed.Token()).Forget();
  services->Analytics->EnteredFriendsTab(
      int32_t(caches.FriendsCache->GetFriendList().size()), friends->IsFacebookConnected(),
      caches.PlayerCache->GetSyncProviderId(
          metagame::MetagameSyncProviderType::MetagameSyncProviderFacebook));
  // Handles an invitation that came before the tab was opened; the InviteReceived observer handles
  // those that come while it is open.
  FollowInvite().Forget();
}

void FriendsTabViewController::Dismiss() {
  _observing.clear();
  // Puts a fresh source in place before cancelling the old one. A cancelled source left in _closed
  // would hand its cancelled token to the loads of the next Present.
  std::exchange(_closed, {}).Cancel();
}

void FriendsTabViewController::LoadFriends() {
  constexpr double secondsBetweenLoads = 30;
  _loading = _hub->Services->Clients->Friends->FriendListLoad(_closed.Token());
  _loading.Forget();
  // When the load ends, the list is shown again even if the cache reported no change, because a
  // failure has to replace the loading state.
  _loading.Then(this, [this](const core::Task<>&) { _isOutdated = true; });
  _isOutdated = true;
  // The interval counts from the start of a load, not from its end. A load started at 100 s is due
  // again at 130 s; if it takes 35 s, OnUpdate starts the next one right after it ends at 135 s.
  _loadsAgainAt = core::Time::UnscaledNow() + secondsBetweenLoads;
}

// Loads the list again from time to time, as nobody announces that a friend comes online or ends a match.
void FriendsTabViewController::OnUpdate() {
  // The flag is cleared before Show runs, so a change reported during Show is kept for the next
  // frame.
  if (std::exchange(_isOutdated, false)) Show();
  // IsEnded also covers a failed load, so failures are tried again after the interval without the
  // player's help. While a load is running, no second one starts from here.
  if (core::Time::UnscaledNow() >= _loadsAgainAt && _loading.IsEnded()) LoadFriends();
}

// Loads the list again if the player's own row in it is out of date.
void FriendsTabViewController::OnPlayerChanged() {
  const Services& services = _hub->Services;
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  // The row is null when the list has no entry for the player, and then there is nothing to
  // correct. Just the name and trophies are compared: a row with 1200 trophies against a player
  // with 1230 causes a load, while other changes to the player cost no request.
  const Friend* const row = services->Caches->FriendsCache->LeaderboardPlayerGet();
  if (row && (row->Name != player.Name() || row->Trophies != player.Trophies()) && services->Clients &&
      services->Clients->Friends)
    LoadFriends();
}

void FriendsTabViewController::Show() {
  const Services& services = _hub->Services;
  const metagame::MetagameFriendsCache& friends = *services->Caches->FriendsCache;
  FriendsTabView::Content content{.Online = friends.GetOnlineFriendList(),
                                  .Leaderboard = friends.GetLeaderboardFriendList(),
                                  .PlayerId = services->Caches->PlayerCache->PublicId(),
                                  .FriendsCount = int32_t(friends.GetFriendList().size()),
                                  .RequestsCount = int32_t(friends.FriendRequests().size())};
  // Once the cache has been updated, its list stays visible even if a later load fails. The failed
  // or running state appears only while there is neither an updated cache nor a successful load.
  if (!friends.IsUpdated() && !_loading.HasSucceeded())
    content.Friends = _loading.IsEnded() ? FriendsTabView::Loading::Failed : FriendsTabView::Loading::Running;
  if (services->Clients && services->Clients->Friends) {
    const metagame::MetagameFriendsClient& client = *services->Clients->Friends;
    content.OffersFacebook = client.IsFacebookEnabled() && !client.IsFacebookConnected();
  }
  // Facebook friends are looked up by provider id but passed to the view by public id. This has to
  // come before the move below, which empties content.
  for (const Friend& one : content.Leaderboard)
    if (friends.IsFacebookFriend(one.ProviderUserId)) content.FacebookFriends.insert(one.PublicID);
  TView().Setup(services, std::move(content));
}

// Following somebody's invitation link sends them a friend request. If they have sent one already, both are
// friends at once, which the list shows.
core::Task<> FriendsTabViewController::FollowInvite() {
  // After its first wait this coroutine uses its locals and no members, and its calls don't take
  // the token of _closed, so dismissing the tab doesn't cancel the request.
  const Services services = _hub->Services;
  const auto invites = services->ExternalRequestHandler->FriendInviteRequestHandler;
  if (!invites->HasPendingInvite()) co_return;
  const std::string inviter = invites->GetPendingInvite();
  // Cleared before the first wait, so that a second call during the wait finds nothing pending and
  // the same invitation isn't sent twice. The player's own link is also used up here, then
  // ignored.
  invites->ClearPendingInvite();
  if (inviter == services->Caches->PlayerCache->PublicId()) co_return;
  // The requests are refreshed first because hasAsked is read from them. It must be read before
  // the new request is sent, as it decides what a success means.
  const core::Task<> updating = services->Clients->Friends->UpdateFriendRequestsList();
  co_await updating.Ended();
  metagame::MetagameFriendsCache& friends = *services->Caches->FriendsCache;
  const bool hasAsked =
      std::ranges::count(friends.FriendRequests(), inviter, &metagame::FriendRequestInfo::PublicID) > 0;
  const char* said = "social_friend_request_sent";
  try {
    co_await services->Clients->Friends->CreateFriendRequestFromRequester(inviter);
    // If the inviter had already asked, success makes them a friend: their request leaves the
    // cache and no toast appears. Otherwise the toast tells that a request was sent. A refusal by
    // the server gives a toast with its own text in both cases.
    if (hasAsked) co_return friends.FriendRequestRemove(inviter);
  } catch (const net::MetagameClientResponseException& error) {
    said = metagame::MetagameFriendsClient::ErrorTextKey(error);
  }
  ShowToast(services, said);
}

void FriendsTabViewController::OnInvite() { _hub->Services->SocialShare->ShareFriendBattleInvite(); }

// Opens the bag for connecting an account. Its coins and gems then fly to the wallet.
static core::Task<> OpenPresent(const HubContext& hub) {
  const auto rewards = core::Make<RewardHandler>(hub.Services);
  rewards->Bind(*hub.Hub);
  // The connection and the handler are locals of the coroutine, so they last until the bags have
  // been shown. The listener holds copies of the wallet and origin, since hub is a reference that
  // belongs to the caller.
  const core::Connection opening = rewards->BagOpened.Add(
      [wallet = hub.Wallet, origin = OriginOfGains(hub)](const metagame::MetagameBagPrize& bag) {
        wallet->ShowGains(bag.SoftCurrency(), bag.HardCurrency, origin);
      });
  const core::Task<> showing = rewards->ShowNextPendingBags(metagame::RewardOrigin::AccountLink);
  co_await showing;
}

core::Task<> FriendsTabViewController::ConnectFacebook() {
  using enum AccountOutcome;
  const Services services = _hub->Services;
  TView().SetConnectingFacebook(true);
  const auto connecting =
      ConnectAccount(services, core::Ref<ViewController>(_hub->Hub),
                     metagame::MetagameSyncProviderType::MetagameSyncProviderFacebook, {.WantsPrize = true});
  const AccountOutcome outcome = co_await connecting;
  TView().SetConnectingFacebook(false);
  // Whether Facebook is offered depends on the client's connection, not on the cache alone, so the
  // view is refreshed whatever the outcome.
  _isOutdated = true;
  // Refused and Kept are not reported. Failed reports false and false, Linked reports true and
  // true, and another outcome reports true and false.
  if (outcome != Refused && outcome != Kept)
    services->Analytics->SyncWithFacebook("friends", outcome != Failed, outcome == Linked);
  // Kept and Linked load the list again, but only Linked opens the bag. Kept therefore causes a
  // load without a report, and Failed a report without a load.
  if (outcome != Kept && outcome != Linked) co_return;
  LoadFriends();
  if (outcome == Linked) OpenPresent(*_hub).Forget();
}

void FriendsTabViewController::OnRequests() {
  RootViewController->PresentViewController(CreateFriendRequestsPopupViewController(_hub->Services));
}

void FriendsTabViewController::OnFriend(const Friend& who, const core::Transform& place) {
  const Services& services = _hub->Services;
  // The choices run later, when the player picks one, so they capture copies instead of the
  // reference who.
  std::vector<TooltipView::Choice> choices{
      {"match_history_see_profile", [this, id = who.PublicID] { SeeProfile(id); }}};
  // Removal is not offered on the player's own row, nor for Facebook friends, who get just the
  // profile.
  if (who.PublicID != services->Caches->PlayerCache->PublicId() &&
      !services->Caches->FriendsCache->IsFacebookFriend(who.ProviderUserId))
    choices.push_back({"social_friends_remove", [this, who] { Remove(who).Forget(); }});
  TView().Offer(place, who.PublicID, choices);
}

core::Task<> FriendsTabViewController::Remove(Friend who) {
  const Services services = _hub->Services;
  const core::Task<bool> answer =
      AskYesOrNo(*RootViewController,
                 {Localizer::Localize("social_friends_remove_title"),
                  Localizer::Localize("social_friends_remove_description", {NameInSentence(who.Name)})});
  if (!co_await answer) co_return;
  // The report comes after the wait, so a removal that throws is not counted. who is taken by
  // value because it is still needed here, long after the caller has returned.
  co_await services->Clients->Friends->RemoveFriend(who.PublicID);  // the list updates itself
  services->Analytics->FriendRemoved(who.PublicID);
}

void FriendsTabViewController::SeeProfile(const std::string& playerId) {
  RootViewController->PresentViewController(
      CreateProfilePopupHubViewController(_hub->Services, {.PlayerId = playerId}));
}

void FriendsTabViewController::OnPlay(const Friend& who, const core::Transform& place) {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // Captures by reference, which is fine because it is called only before OnPlay returns.
  const auto explain = [&](const char* key) {
    TView().Explain(place, Localizer::Localize(key, {NameInSentence(who.Name)}));
  };
  // The first reason that applies is the one explained, so the order matters: a muted friend who
  // is offline is explained as offline. The second status check catches every status other than
  // Offline and Online.
  if (who.PublicID == caches.PlayerCache->PublicId()) return explain("social_friends_play_you");
  if (who.Status == PlayerOnlineStatus::Offline) return explain("social_friends_play_offline");
  if (who.Status != PlayerOnlineStatus::Online) return explain("social_friends_play_match");
  if (who.Mute) return explain("social_friends_play_mute");
  if (!caches.TutorialCache->HasFinishedOnboarding()) return explain("social_friends_play_tutorial");
  // No challenge is passed, so the popup answers the one this friend has already made, if there is
  // one, and otherwise lets the player create their own.
  RootViewController->PresentViewController(CreateFriendlyMatchPopupViewController(_hub, who));
  services->Analytics->EnteredFriendMatchCreatePopup(
      who.PublicID, caches.FriendsCache->IsFacebookFriend(who.ProviderUserId));
}

}  // namespace ui
