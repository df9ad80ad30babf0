#include "engine/core/delay.h"
#include "engine/ui/canvas.h"
#include "engine/ui/recycling_list.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/leagues/ranking_entry.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/social/metagame_friends_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/trophyroad/change_star_champion.h"
#include "ui/screens/trophyroad/friends_on_road.h"
#include "ui/screens/trophyroad/friends_ranking.h"
#include "ui/screens/trophyroad/grand_tour_season_end.h"
#include "ui/screens/trophyroad/grand_tour_unlocked.h"
#include "ui/screens/trophyroad/star_champion_popups.h"
#include "ui/screens/trophyroad/tour_preview.h"
#include "ui/screens/trophyroad/tour_view.h"
#include "ui/screens/trophyroad/trophy_road.h"

namespace ui {

namespace {

// Screenshots don't wait for answers, so the player's friends must be in the caches beforehand.
void AddFriends(const Services& services) {
  const auto& player = *services->Caches->PlayerCache;
  std::vector<metagame::RankingEntry> friends;
  for (const auto& [name, trophies] :
       {std::pair("Ostrowski", 1184), std::pair("Livia", 655), std::pair("Brennan", 452),
        std::pair("Tarek", 380), std::pair("Quillon", 385), std::pair("Sanna", 330), std::pair("Ines", 341),
        std::pair("Hamid", 338), std::pair("Yuki", 336), std::pair("Noor", 232), std::pair("Pavel", 118)})
    friends.push_back({.Trophies = trophies, .Name = name, .PublicId = name});
  services->Caches->FriendsCache->FriendListUpdate(
      friends, {.PublicID = player.PublicId(), .Name = player.Name(), .Trophies = player.Trophies()});
  core::RunUntilEnded(LoadFriendsAndClubMembers(services, true));
}

ViewController::Pointer MakeRoad(const Services& services) {
  AddFriends(services);
  return CreateTrophyRoadMainViewController(services);
}

ViewController::Pointer MakePassPrizes(const Services& services) {
  for (const auto& marker : services->Caches->TrophyRoadCache->GetTourMarkers("Tour3"))
    marker->IsClaimableToPremium = marker->TrophyCount != 580;
  return CreateTrophyRoadMainViewController(services);
}

// Runs an action once the road has opened.
template <class F>
ViewController::Pointer MakeRoadAnd(const Services& services, F action) {
  const auto road = CreateTrophyRoadMainViewController(services);
  const core::Ref<TrophyRoadMainView> view = &road->TView();
  core::Delay(5).Then([view, action] {
    if (view) action(view->GetRoad(false));
  });
  return road;
}
ViewController::Pointer MakeOpenBar(const Services& services) {
  return MakeRoadAnd(services, [](const TrophyRoadMainView::Road& road) {
    road.Back->GetObject().GetInChildren<TrophyRoadTourView>()->ExpandClicked();
  });
}
ViewController::Pointer MakeLockedTour(const Services& services) {
  return MakeRoadAnd(services,
                     [](const TrophyRoadMainView::Road& road) { road.Front->SetPositionAlong(1500); });
}

ViewController::Pointer MakeTourUnlock(const Services& services) {
  const auto road = CreateTrophyRoadMainViewController(services);
  const core::Ref<TrophyRoadTourUnlockView> view = &TrophyRoadTourUnlockView::Create(
      road->RegularTours()[1], TourNumberLabel(services->Configs->TourConfig->GetTourById("Tour2")),
      Localizer::Localize("arena_old_harbour_name"));
  view->Canvas().depth = 10;
  view->SetActiveStateTo(false);
  return ShownBy(
      [view] {
        view->SetActiveStateTo(true);
        view->PlayMotionAsync({}).Forget();
      },
      [view] {
        if (view) view->Destroy();
      });
}

// Adds progress in the current and the previous grand tour season to the back end's answer.
class GrandTourClient final : public metagame::ITrophyRoadClient {
 public:
  explicit GrandTourClient(std::shared_ptr<net::IMetagameClientQueue> queue) : _backend(std::move(queue)) {}

  core::Task<metagame::TrophyRoadProgressionStatus> Get(const std::string& accessToken) override {
    metagame::TrophyRoadProgressionStatus status = co_await _backend.Get(accessToken);
    metagame::TrophyRoadPlayerProgressionStatus& season = *status.grandTourCurrent;
    season.minTrophiesToReset = 150;
    season.trophies = season.maxTrophiesAchieved = 62;
    season.grandTourCustomization = {.assetBundleName = "trophyroadassetbundle",
                                     .assetName = "SeasonOfNights",
                                     .localizationKey = "grand_tour_season_3",
                                     .seasonNumber = 8};
    status.grandTourPrevious = season;
    status.grandTourPrevious->grandTourCustomization = {.localizationKey = "grand_tour_season_2",
                                                        .seasonNumber = 7};
    status.grandTourPrevious->trophies = 1184;
    status.grandTourPrevious->ranking = 3;
    status.rewards.emplace();
    for (const auto& [id, quantity] : {std::pair(metagame::RewardIds::kSoftCurrencyRewardId, 2000),
                                       std::pair(metagame::RewardIds::kHardCurrencyRewardId, 200)})
      status.rewards->push_back(
          std::make_shared<metagame::RewardBase>(metagame::RewardBase{std::string(id), quantity, nullptr}));
    co_return status;
  }
  core::Task<metagame::RewardList> ClaimDefaultMarker(const std::string& accessToken,
                                                      const std::string& marker) override {
    return _backend.ClaimDefaultMarker(accessToken, marker);
  }
  core::Task<metagame::RewardList> ClaimGrandTourMarker(const std::string& accessToken,
                                                        const std::string& marker,
                                                        const std::string& instance) override {
    return _backend.ClaimGrandTourMarker(accessToken, marker, instance);
  }

 private:
  metagame::MetagameTrophyRoadClient _backend;
};

void OpenGrandTour(const Services& services) {
  const auto cache = services->Caches->TrophyRoadCache;
  cache->UpdateClient(std::make_shared<GrandTourClient>(services->ClientQueue));
  core::RunUntilEnded(cache->UpdateData());
}
ViewController::Pointer MakeGrandTour(const Services& services) {
  OpenGrandTour(services);
  return CreateTrophyRoadMainViewController(services, nullptr, /*openExclusiveGrandTour=*/true);
}
ViewController::Pointer MakeLockedGrandTour(const Services& services) {
  return CreateTrophyRoadMainViewController(services, nullptr, /*openExclusiveGrandTour=*/true);
}
ViewController::Pointer MakeSeasonEnd(const Services& services) {
  OpenGrandTour(services);
  return CreateGrandTourSeasonEndViewController(services);
}
ViewController::Pointer MakeUnlocked(const Services& services) {
  return CreateGrandTourUnlockedPopupViewController(services);
}
ViewController::Pointer MakeFriends(const Services& services) {
  AddFriends(services);
  return CreateTrophyRoadRankingViewController(services);
}

constexpr const char* kBruno = "769722e0-5795-4a8e-8ae3-0ef6a259a185";

ViewController::Pointer MakeStarChange(const Services& services) {
  return CreateChangeStarChampionPopupViewController(services, kBruno);
}
ViewController::Pointer MakeNewStar(const Services& services) {
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  if (!inventory.GetPlayerItemInfo(kBruno)) inventory.EarnItem(kBruno, 1);
  services->Caches->CharacterTrophyCache->ChangeStarCharacter(kBruno);
  return CreateChangeStarChampionFeedbackViewController(services, kBruno);
}

ViewController::Pointer MakeNewCycle(const Services& services) {
  return CreateStarChampionNewCyclePopupViewController(services);
}
ViewController::Pointer MakeLevelCap(const Services& services) {
  return CreateLevelCapInfoPopupViewController(services, 4, 6);
}
ViewController::Pointer MakeTrophiesPerCharacter(const Services& services) {
  return CreateTrophiesPerCharacterInfoPopupViewController(services);
}

constexpr ListedScreen kScreens[] = {
    {"TrophyRoadMainView", MakeRoad, 4},
    {"TrophyRoadPassPrizes", MakePassPrizes, 4},
    {"TrophyRoadTourBar", MakeOpenBar, 5.5f},
    {"TrophyRoadLockedTour", MakeLockedTour, 5.5f},
    {"TrophyRoadTourUnlockView", MakeTourUnlock, 2},
    {"TrophyRoadLockedGrandTour", MakeLockedGrandTour, 4},
    {"TrophyRoadGrandTour", MakeGrandTour, 13},
    {"GrandTourSeasonEndView", MakeSeasonEnd},
    {"GrandTourUnlockedPopupView", MakeUnlocked},
    {"TrophyRoadRankingView", MakeFriends, 1},
    {"ChangeStarChampionPopupView", MakeStarChange},
    {"ChangeStarChampionFeedbackView", MakeNewStar},
    {"StarChampionNewCyclePopupView", MakeNewCycle},
    {"LevelCapInfoPopupView", MakeLevelCap},
    {"TrophiesPerCharacterInfoPopupView", MakeTrophiesPerCharacter},
};

}  // namespace

constinit const ScreenFolder TrophyRoadScreens{"trophyroad", kScreens};

}  // namespace ui
