/*
 * Checks how trophies move between the character cache, the star character and the trophy road,
 * with a fake back end. The fixture fills an inventory and a CharacterTrophyCache from JSON, and
 * Load replaces the characters' state. The second test puts a TrophyRoadCache on the same
 * character cache, so a single AddTrophies changes the regular and the grand tour progress
 * together. It runs as one long story of seasons g7, g8 and g9, in which each step builds on the
 * totals and the clock left by the one before.
 */
#include "../model/clock_at.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "metagame/fake_caches.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player.h"
#include "metagame/progress/trophy_road_cache.h"

namespace metagame {
namespace {

struct Configuration final : configuration::ReleaseRuntimeConfiguration {
  Configuration() { _remote.GrandTourConfiguration.Enabled = true; }
};

// Answers with tasks that are already complete, so the tests need not step any frames between a
// call and its check. A test edits status to decide what the next load returns.
struct RoadClient final : ITrophyRoadClient {
  core::Task<TrophyRoadProgressionStatus> Get(const std::string&) override {
    ++loads;
    return core::Task<TrophyRoadProgressionStatus>::Completed(status);
  }
  core::Task<RewardList> ClaimDefaultMarker(const std::string&, const std::string&) override {
    return core::Task<RewardList>::Completed({});
  }
  core::Task<RewardList> ClaimGrandTourMarker(const std::string&, const std::string& marker,
                                              const std::string& instance) override {
    // Keeps both parts, so that a test can see which season a marker was claimed for, as in
    // "g7/m2".
    claimed = instance + "/" + marker;
    return core::Task<RewardList>::Completed({});
  }
  TrophyRoadProgressionStatus status;
  std::string claimed;
  int loads = 0;
};

// The player plays the character "a".
class TrophiesTest : public core::EngineTest {
 protected:
  // The ids must be collected first, as the inventory JSON is built around ids[0]. That character
  // is both owned and in the equipped deck, so AddTrophies counts for it. The tests also use
  // ids[1], so the configuration needs at least two characters.
  TrophiesTest() {
    for (const ItemConfig* character : configs.ItemsConfig->GetAllItemsOfType(match::ItemType::CHARACTER))
      ids.push_back(character->Id);
    inventory->UpdateCache(json::Parse(R"({"items": {")" + ids[0] +
                                       R"(": {"quantity": 1, "level": 0, "equipped": true, "new": false}},
            "decks": [{"position": 0, "equipped": true, "character": ")" +
                                       ids[0] + R"("}],
            "skins": [], "lastSkins": {}})"));
  }
  // Each character's trophies, highest trophies, and whether it is the star.
  void Load(std::vector<std::tuple<int, int, bool>> all) {
    json::Value list = json::Object();
    // The tuples are matched to ids by position, so a test must not pass more of them than there
    // are characters.
    for (size_t i = 0; i < all.size(); ++i) {
      const auto [trophies, highest, star] = all[i];
      list.Set(
          ids[i],
          json::Object({{"id", ids[i]}, {"trophies", trophies}, {"maxTrophies", highest}, {"star", star}}));
    }
    characters->UpdateCache(json::Object({{"characters", list}}));
  }

  // Members are initialized in the order of their declaration: configs and configuration must stay
  // above inventory, and inventory above characters.
  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<Configuration> configuration = std::make_shared<Configuration>();
  const std::shared_ptr<PlayerInventoryCache> inventory =
      std::make_shared<PlayerInventoryCache>(configs, std::make_shared<FakePremium>(), configuration);
  const std::shared_ptr<CharacterTrophyCache> characters =
      std::make_shared<CharacterTrophyCache>(inventory, configs.ItemsConfig);
  std::vector<std::string> ids;
};

}  // namespace

TEST_F(TrophiesTest, TheStarGoesToWhoeverHasWonMostUnlessThePlayerChooses) {
  Load({{90, 100, false}, {100, 110, true}});
  // This raises ids[0] from 90 to 120 trophies, and so its highest to 120, above the 110 of
  // ids[1].
  characters->AddTrophies(30);
  EXPECT_TRUE(characters->IsStar(ids[1]));  // unchanged, as it isn't known yet whether players may choose
  bool mayChoose = false;
  characters->SetupIsChangeStarChampionAllowed([&] { return mayChoose; });
  // The star is decided by the highest count, not the present one: ids[0] falls to 110 but keeps
  // its highest of 120, which beats 110.
  characters->AddTrophies(-10);
  EXPECT_EQ(characters->GetStarCharacterId(), ids[0]);
  EXPECT_FALSE(characters->IsStar(ids[1]));
  EXPECT_EQ(std::pair(characters->GetTrophies(ids[0]), characters->GetMaxTrophies(ids[0])),
            std::pair(110, 120));

  mayChoose = true;
  characters->ChangeStarCharacter(ids[1]);
  // ids[0] now has 610, far more than ids[1], yet a star that the player chose stays where it is.
  characters->AddTrophies(500);
  EXPECT_TRUE(characters->IsStar(ids[1]));
  // The loss stops at zero for ids[0], so the total is 0 + 100.
  characters->AddTrophies(-5000);
  EXPECT_EQ(characters->GetTotalTrophies(), 100);  // the other characters keep their trophies

  logging::Capture log;
  // Both entries claim the star, but only one character may hold it after loading.
  Load({{0, 0, true}, {0, 0, true}});
  EXPECT_EQ(characters->GetStarCharacterId(), ids[1]);
  EXPECT_FALSE(characters->IsStar(ids[0]));
}

TEST_F(TrophiesTest, ASeparateGrandTourCountsOnlyTrophiesAboveItsMinimum) {
  const auto clock = std::make_shared<ClockAt>(1'700'000'000);  // 2023-11-14 22:13:20
  const auto client = std::make_shared<RoadClient>();
  const auto player = std::make_shared<MetagamePlayerCache>(
      std::make_shared<Player>("server", "token", "id"), std::make_shared<LifetimeEvents>(),
      MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
  const auto tours = std::make_shared<MetagameTourConfigs>([] { return true; });
  tours->UpdateConfig(json::ParseFile("content/metagame/tours.json"));
  TrophyRoadCache road({player, characters, tours, std::make_shared<LifetimeEvents>(), configuration, clock});
  road.UpdateClient(client);
  EXPECT_EQ(road.CurrentGrandTourID(), "unknown");
  EXPECT_TRUE(road.GetTourMarkers("Tour1").empty());
  road.TryToRefresh().Forget();
  EXPECT_EQ(client->loads, 0);  // nothing to refresh before the first load

  // The season ends ten seconds after the clock's time. The premium marker m0 counts only with a
  // pass, and the feature marker f is kept apart from the rewards.
  client->status = TrophyRoadProgressionStatus::Read(json::Parse(R"({
    "regularTours": {"separateGrandTour": true, "trophies": 2100, "maxTrophiesAchieved": 2100, "markers": [
      {"UID": "r", "type": "reward", "trophyCount": 50, "tourID": "Tour1"},
      {"UID": "f", "type": "feature-celebration", "trophyCount": 20, "tourID": "Tour1"}]},
    "grandTourCurrent": {"id": "g7", "endTime": "2023-11-14T22:13:30Z", "minTrophiesToReset": 1000,
      "trophies": 200, "maxTrophiesAchieved": 200, "starChampionChangeLimit": 1, "markers": [
      {"UID": "m0", "type": "reward", "trophyCount": 150, "tourID": "GrandTour", "isPremium": true},
      {"UID": "m1", "type": "reward", "trophyCount": 200, "tourID": "GrandTour"},
      {"UID": "m2", "type": "reward", "trophyCount": 250, "tourID": "GrandTour"}]}})"));
  // These match the totals above: 1200 + 900 = 2100 for the regular tours, and 1200 - 1000 = 200
  // for the grand tour, to which 900 adds nothing.
  Load({{1200, 1200, true}, {900, 900, false}});
  road.UpdateData().Get();
  EXPECT_EQ(road.GetTourMarkers("Tour1").size(), 1);
  EXPECT_EQ(road.GetFeatureMarkers("Tour1").size(), 1);
  EXPECT_EQ(road.GetRegularToursMarkersAchieved(/*hasPass=*/false), 1);
  // At 200 trophies m0 (150) and m1 (200) are reached, as an exact match is enough. Without a pass
  // m0 drops out, which leaves one.
  EXPECT_EQ(road.GetExclusiveGrandTourMarkersAchieved(/*hasPass=*/false), 1);
  EXPECT_EQ(road.GetExclusiveGrandTourMarkersAchieved(/*hasPass=*/true), 2);
  EXPECT_EQ(road.GetCurrentTour().TourId, "GrandTour");

  // ids[0] rises to 1250, so both roads gain 50 without another load, and 250 reaches m2.
  characters->AddTrophies(50);
  EXPECT_EQ(road.GrandTourProgress().Trophies, 250);
  EXPECT_EQ(road.RegularToursProgress().Trophies, 2150);
  EXPECT_EQ(road.GetExclusiveGrandTourMarkersAchieved(/*hasPass=*/false), 2);
  const auto reached = road.GetTourMarkers("GrandTour").back();
  road.CleanPresentation(road.RegularToursProgress());
  EXPECT_TRUE(reached->StateDirty()) << "the other road has been shown";
  road.CleanPresentation(road.GrandTourProgress());
  EXPECT_FALSE(reached->StateDirty());
  road.ClaimMarkerAsync(road.GetTourMarkers("GrandTour").back()).Get();
  EXPECT_EQ(client->claimed, "g7/m2");

  // The season's limit is one change, so a single registered change uses it up.
  EXPECT_TRUE(road.IsChangeStarChampionAllowed());
  road.RegisterStarChampionChange();
  EXPECT_FALSE(road.IsChangeStarChampionAllowed());
  characters->ChangeStarCharacter(ids[1]);
  characters->AddTrophies(50);
  EXPECT_TRUE(characters->IsStar(ids[1])) << "the player has chosen this champion for the season";

  road.TryToRefresh().Forget();
  EXPECT_EQ(client->loads, 1);  // the season still runs
  // The clock now stands exactly at the season's end, which already counts as over.
  clock->now += 10;
  road.TryToRefresh().Forget();
  road.TryToRefresh().Forget();
  EXPECT_EQ(client->loads, 2);  // asks at most once a minute, as the next season may be late
  // The status still describes the ended season, so once the minute has passed the road asks
  // again.
  clock->now += 60;
  road.TryToRefresh().Forget();
  EXPECT_EQ(client->loads, 3);

  // A new season caps each character's trophies. The back end sends the former season's prizes only once, but
  // they are still shown after another load.
  client->status.grandTourCurrent->id = "g8";
  client->status.grandTourCurrent->trophies = client->status.grandTourCurrent->maxTrophiesAchieved = 0;
  client->status.grandTourPrevious = client->status.grandTourCurrent;
  // ids[0] had 1300 trophies and is cut to the minimum of 1000, while ids[1] keeps its 900: 1900
  // in all.
  client->status.regularTours->trophies = 1900;
  // An empty list is enough: that rewards are present at all marks the former season's prizes as
  // claimed.
  client->status.rewards.emplace();
  road.UpdateData().Get();
  EXPECT_EQ(characters->GetTotalTrophies(), 1900);
  EXPECT_EQ(road.GetExclusiveGrandTourMarkersAchieved(/*hasPass=*/true), 0);
  client->status.rewards.reset();
  road.UpdateData().Get();
  EXPECT_TRUE(road.PreviousGrandTourSeason()->ClaimedMarkers);

  // The season ended during a match, whose trophies the player keeps.
  characters->AddTrophies(20);
  client->status.grandTourCurrent->id = "g9";
  // 1000 + 20 + 900 = 1920. A cap on ids[0] at 1000 would give 1900 and lose the 20 trophies from
  // the match.
  client->status.regularTours->trophies = 1920;
  road.UpdateData().Get();
  EXPECT_EQ(road.RegularToursProgress().Trophies, 1920);
  EXPECT_EQ(player->Trophies(), 1920);
  EXPECT_EQ(characters->GetTotalTrophies(), 1920) << "the next match adds to them";
}

}  // namespace metagame
