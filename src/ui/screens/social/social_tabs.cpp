#include "ui/screens/social/social_tabs.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/screens/social/friends_tab.h"

namespace ui {

namespace {

// Without a maker: nobody has built it yet.
constexpr SocialTabRow kFriends{SocialTab::Friends, "Friends",
                                [](const HubRef&hub) -> std::shared_ptr<ISocialHubTabBarItemViewController> {
                                  return CreateFriendsTabViewController(hub);
                                }},
    kSearch{SocialTab::Clubs, "SearchClubs"}, kCreate{SocialTab::ClubsCreate, "CreateClub"},
    kChat{SocialTab::Chat, "ClubChat"}, kSlam{SocialTab::ClubSlam, "ClubSlam"},
    kSlamDownload{SocialTab::ClubSlam, "ClubSlam"}, kOffline{SocialTab::Clubs, "ClubOffline"},
    kOfflineChat{SocialTab::Chat, "ChatOffline"}, kLocked{SocialTab::Clubs, "LockedClub"},
    kLockedChat{SocialTab::Chat, "LockedChat"};

std::vector<SocialTabRow> AllTabsOf(SocialState state) {
  using enum SocialState;
  switch (state) {
    case ClubsDisabled: return {kOffline, kOfflineChat, kFriends};
    case ClubsLocked: return {kLocked, kLockedChat, kFriends};
    case NotInAClub: return {kSearch, kCreate, kFriends};
    case InAClub_NoClubSlam: return {kSearch, kChat, kFriends};
    case InAClub_ClubSlam_NoBundle: return {kChat, kSlamDownload, kFriends};
    case InAClub_ClubSlam_BundleDownloaded: return {kChat, kSlam, kFriends};
    default: return {kFriends};
  }
}

}  // namespace

std::vector<SocialTabRow> TabsOf(SocialState state) {
  std::vector<SocialTabRow> built = AllTabsOf(state);
  std::erase_if(built, [](const SocialTabRow& row) { return !row.Create; });
  return built;
}

SocialTab InitialTab(SocialState state, const HubContext& hub) {
  using enum SocialState;
  if (state == OnlyFriends) return SocialTab::Friends;
  if (state < InAClub_NoClubSlam) return SocialTab::Clubs;
  const metagame::MetagameCacheCollection& caches = *hub.Services->Caches;
  if (state == InAClub_ClubSlam_BundleDownloaded &&
      (std::exchange(caches.PlayerCache->EndedClubSlamMatch, false) ||
       caches.ClubSlamCache->Status() == metagame::ClubSlamStatus::Running))
    return SocialTab::ClubSlam;
  return SocialTab::Chat;
}

}  // namespace ui
