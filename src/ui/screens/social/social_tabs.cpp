/*
 * Turns the state of the social hub into an ordered list of tab rows, and picks the tab that opens
 * first. A row holds a plain function pointer that makes the page, so a list can be built and
 * copied without creating pages. Several rows share a SocialTab value, such as the search, offline
 * and locked rows for Clubs. InitialTab() can therefore answer with the value alone, and the list
 * for the state decides which page it means.
 */
#include "ui/screens/social/social_tabs.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "ui/screens/clubcontest/slam_download_tab.h"
#include "ui/screens/clubcontest/slam_tab.h"
#include "ui/screens/clubs/chat_tab.h"
#include "ui/screens/clubs/closed_tabs.h"
#include "ui/screens/clubs/create_tab.h"
#include "ui/screens/clubs/search_tab.h"
#include "ui/screens/social/friends_tab.h"

namespace ui {

namespace {

using Page = std::shared_ptr<ISocialHubTabBarItemViewController>;

// A bare creator fits a row only if its return type is exactly Page. Here the call's result
// converts on return, so creators of more specific pages fit too.
template <auto Create>
Page Make(const HubRef& hub) {
  return Create(hub);
}
Page MakeOfflineChat(const HubRef&) {
  return core::Make<SocialTabPlaceHolderContentViewController>("chat_label");
}
Page MakeLockedChat(const HubRef&) {
  return core::Make<SocialTabPlaceHolderContentViewController>("club_locked_tab");
}

constexpr SocialTabRow kFriends{SocialTab::Friends, "Friends", Make<CreateFriendsTabViewController>},
    kSearch{SocialTab::Clubs, "SearchClubs", Make<CreateSearchClubTabViewController>},
    kCreate{SocialTab::ClubsCreate, "CreateClub", Make<CreateCreateClubTabViewController>},
    kChat{SocialTab::Chat, "ClubChat", Make<CreateClubChatTabViewController>},
    kSlam{SocialTab::ClubSlam, "ClubSlam", Make<CreateClubSlamTabViewController>},
    kSlamDownload{SocialTab::ClubSlam, "ClubSlam", Make<CreateClubSlamDownloadTabViewController>},
    kOffline{SocialTab::Clubs, "ClubOffline", Make<CreateClubsOfflineTabViewController>},
    kOfflineChat{SocialTab::Chat, "ChatOffline", MakeOfflineChat},
    kLocked{SocialTab::Clubs, "LockedClub", Make<CreateClubsLockedTabViewController>},
    kLockedChat{SocialTab::Chat, "LockedChat", MakeLockedChat};

}  // namespace

std::vector<SocialTabRow> TabsOf(SocialState state) {
  using enum SocialState;
  switch (state) {
    case ClubsDisabled: return {kOffline, kOfflineChat, kFriends};
    case ClubsLocked: return {kLocked, kLockedChat, kFriends};
    case NotInAClub: return {kSearch, kCreate, kFriends};
    case InAClub_NoClubSlam: return {kSearch, kChat, kFriends};
    case InAClub_ClubSlam_NoBundle: return {kChat, kSlamDownload, kFriends};
    case InAClub_ClubSlam_BundleDownloaded: return {kChat, kSlam, kFriends};
    // OnlyFriends and Undefined end here.
    default: return {kFriends};
  }
}

SocialTab InitialTab(SocialState state, const HubContext& hub) {
  using enum SocialState;
  const auto& invites = hub.Services->ExternalRequestHandler->FriendInviteRequestHandler;
  // The friends tab handles a pending invitation.
  if (state == OnlyFriends || invites->HasPendingInvite()) return SocialTab::Friends;
  // Relies on the order in which SocialState is declared: the states without a club come before
  // InAClub_NoClubSlam. Keep new states on the right side of it.
  if (state < InAClub_NoClubSlam) return SocialTab::Clubs;
  const metagame::MetagameCacheCollection& caches = *hub.Services->Caches;
  // The exchange clears the flag as it reads it, so a finished match leads to the slam tab once.
  // Because of the order of the conditions, the flag survives if an invitation or another state
  // decides first.
  if (state == InAClub_ClubSlam_BundleDownloaded &&
      (std::exchange(caches.PlayerCache->EndedClubSlamMatch, false) ||
       caches.ClubSlamCache->Status() == metagame::ClubSlamStatus::Running))
    return SocialTab::ClubSlam;
  return SocialTab::Chat;
}

}  // namespace ui
