#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_friends_client.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/social/friend_requests_popup.h"
#include "ui/screens/social/friendly_match_popup.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

namespace {

// Waits for the back end's answer first, which would remove the samples.
void AddSampleFriends(const Services& services) {
  core::RunUntilEnded(services->Clients->Friends->UpdateFriendRequestsList());
  struct Sample {
    const char *Name, *Status;
    int32_t Trophies;
  };
  const auto describe = [](std::span<const Sample> samples) {
    json::Value people = json::Array();
    for (const Sample& one : samples)
      people.Add(json::Object({{"publicId", one.Name},
                               {"providerUserId", ""},
                               {"clubId", ""},
                               {"name", one.Name},
                               {"profilePicture", ""},
                               {"status", one.Status},
                               {"mute", false},
                               {"trophies", one.Trophies}}));
    return people;
  };
  static constexpr Sample friends[] = {{"Livia", "online", 2'140},      {"Ostrowski", "playing", 1'960},
                                       {"Mirela", "online", 1'120},     {"Tarek", "offline", 2'410},
                                       {"NetCordNina", "offline", 370}, {"Bo", "offline", 340},
                                       {"Ferreira", "offline", 215},    {"Kaito", "offline", 180}},
                          strangers[] = {{"Amara", "online", 1'310}, {"Sliceking", "online", 940}};
  const auto& caches = *services->Caches;
  const auto& player = *caches.PlayerCache;
  caches.FriendsCache->FriendListUpdate(describe(friends), {.PublicID = player.PublicId(),
                                                            .Name = player.Name(),
                                                            .Status = metagame::PlayerOnlineStatus::Online,
                                                            .Trophies = player.Trophies()});
  caches.FriendsCache->FriendRequestUpdate(describe(strangers));
}

void ShowFriends(MainHubViewController& hub) {
  hub.Show(MainHubTab::Social);
  hub.GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::Friends);
}

ViewController::Pointer MakeFriends(const Services& services) {
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    ShowFriends(hub);
    AddSampleFriends(hub.Context()->Services);
  });
}
ViewController::Pointer MakeNoFriends(const Services& services) {
  return MakeHubThenOpen(services, ShowFriends);
}
ViewController::Pointer MakeRequests(const Services& services) {
  AddSampleFriends(services);
  return CreateFriendRequestsPopupViewController(services);
}

// With `IsAnswer`, answers a friend's challenge; otherwise makes one.
template <bool IsAnswer>
ViewController::Pointer MakeFriendlyMatch(const Services& services) {
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    std::optional<metagame::BattleRequestInfo> challenge;
    if (IsAnswer) challenge = {.MatchId = "1", .LevelCap = 5, .TourId = "Tour3"};
    hub.ToggleVisibility(false);  // the popup would cover the hub
    hub.PresentViewController(CreateFriendlyMatchPopupViewController(
        hub.Context(), {.PublicID = "Livia", .Name = "Livia", .Trophies = 2'140}, challenge));
  });
}

constexpr ListedScreen kScreens[] = {{"FriendsTabView", MakeFriends, 2},
                                     {"NoFriendsView", MakeNoFriends, 2},
                                     {"FriendRequestsPopupView", MakeRequests, 2},
                                     {"FriendlyMatchPopupView", MakeFriendlyMatch<false>, 2},
                                     {"FriendlyMatchChallenge", MakeFriendlyMatch<true>, 2}};

}  // namespace

constinit const ScreenFolder SocialScreens{"social", kScreens, false, /*HasScene=*/true};

}  // namespace ui
