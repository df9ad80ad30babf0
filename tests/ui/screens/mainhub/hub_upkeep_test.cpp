#include "../../../metagame/model/clock_at.h"
#include "engine/core/log.h"
#include "engine/core/shared_random.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/progress/metagame_quests_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/mainhub/online_hub_test.h"

namespace ui {
namespace {

struct HubUpkeepTest : OnlineHubTest {
  using Requests = std::map<std::string, int>;

  HubUpkeepTest() {
    core::SharedRandom::Seed(1);
    CreateClients();
    services->Clock = clock;
    backend::Clock& servers = backend->GetServices().clock;
    servers.Move(-kSeason);
    _endedSeason = Wait(me->queue->RequestAsync("metagame.seasonHandler.getSeasons"));
    servers.Move(kSeason);
    ComeHome();
    Until([&] { return me->lanes->GetQueueSize() == 0; });
    _sending = me->lanes->OnRequestExecuted.Add([this](const net::MetagameClientQueueRequest& request) {
      for (const char* route :
           {"getPlayerStore", "getQuests", "getSeasons", "getPlayerTokens", "getPlayerTowerOfFortune"})
        if (request.Route.ends_with(route)) ++asked[route];
    });
  }
  // Begins a new day. The player's shop, quests and season are still those of the day before.
  void BeginDay(int64_t secondsAgo) {
    clock->now = kMidnight + secondsAgo;
    const metagame::MetagameCacheCollection& caches = *services->Caches;
    caches.PlayerShopCache->RefreshCache(
        json::Parse(R"({"goldPerGem": 50.0, "itemPacksValidUntil": "2020-01-01T00:00:00Z"})"));
    caches.QuestsCache->UpdateCache(json::Parse(R"({"lockedBySeasonChange": false, "rerollCount": 0})"));
    caches.SeasonCache->UpdateCache(_endedSeason);
    asked.clear();
  }

  static constexpr int64_t kMidnight = 1'893'456'000, kSeason = 28 * 86400;
  const std::shared_ptr<metagame::ClockAt> clock = std::make_shared<metagame::ClockAt>(kMidnight - 60);
  Requests asked;

 private:
  json::Value _endedSeason;
  core::Connection _sending;
};

TEST_F(HubUpkeepTest, GamesOnTheHomeScreenDontAllAskAtMidnight) {
  BeginDay(0);
  t.Step(2);
  EXPECT_EQ(asked, Requests());
  hub->Show(MainHubTab::Shop);  // where outdated goods could be bought
  t.Step(2);
  const Requests all{{"getPlayerStore", 1}, {"getQuests", 1}, {"getSeasons", 1}, {"getPlayerTokens", 1}};
  EXPECT_EQ(asked, all);
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  EXPECT_TRUE(Until([&] {
    return !caches.PlayerShopCache->Expired() && !caches.QuestsCache->Expired() &&
           !caches.SeasonCache->CurrentSeason()->Ended();
  }));
}

TEST_F(HubUpkeepTest, FailedRequestsAreRepeatedLaterWithoutARestart) {
  const logging::Capture log;
  bool restarts = false;
  me->lanes->SetAbortCallback([&](const auto&, const auto&) { restarts = true; });
  const json::Value failure = json::Object({{"code", "DOZ-500"}}),
                    routes = json::Object({{"metagame.gemStoreHandler.getPlayerStore", failure},
                                           {"metagame.questsHandler.getQuests", failure}});
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    json::Write(json::Object({{"answers", routes}})));
  BeginDay(600);
  // Seconds that pass, and how often each request is sent meanwhile.
  const std::tuple<double, int> cases[] = {{2, 1}, {25, 0}, {10, 1}};
  for (const auto& [seconds, times] : cases) {
    t.Step(seconds);
    t.Step(2);
    EXPECT_EQ(std::pair(asked["getPlayerStore"], asked["getQuests"]), std::pair(times, times)) << seconds;
    asked.clear();
    EXPECT_TRUE(Until([&] { return me->lanes->GetIndependentSize() == 0; }));
  }
  EXPECT_FALSE(restarts);
}

// Always answers with a season of the grand tour that has ended, as if the next one weren't known yet.
struct EndedGrandTour final : metagame::ITrophyRoadClient {
  core::Task<metagame::TrophyRoadProgressionStatus> Get(const std::string&) override {
    ++asked;
    metagame::TrophyRoadProgressionStatus status;
    status.regularTours.emplace().separateGrandTour = isSeparate;
    status.grandTourCurrent = {.endTime = "2020-01-01T00:00:00.000Z", .minTrophiesToReset = 100'000};
    return core::Task<metagame::TrophyRoadProgressionStatus>::Completed(std::move(status));
  }
  core::Task<metagame::RewardList> ClaimDefaultMarker(const std::string&, const std::string&) override {
    return {};
  }
  core::Task<metagame::RewardList> ClaimGrandTourMarker(const std::string&, const std::string&,
                                                        const std::string&) override {
    return {};
  }
  bool isSeparate = true;
  int asked = 0;
};

// In a new season, players may choose another star champion.
TEST_F(HubUpkeepTest, PlayersBelowTheGrandTourAskForItsNextSeasonIfThereIsAGrandTour) {
  clock->now = kMidnight + 600;
  const auto road = std::make_shared<EndedGrandTour>();
  services->Caches->TrophyRoadCache->UpdateClient(road);
  for (const bool isSeparate : {false, true}) {
    road->isSeparate = isSeparate;
    Wait(services->Caches->TrophyRoadCache->UpdateData());
    road->asked = 0;
    t.Step(3);
    EXPECT_EQ(road->asked, isSeparate) << "once a minute";
  }
}

TEST_F(HubUpkeepTest, TheNextTowerLoadsOnceThePlayerIsAtHome) {
  clock->now = kMidnight + 600;
  services->Providers = std::make_shared<const metagame::MetagameProvidersCollection>(
      me->queue, services->Configuration, nullptr, [] { ADD_FAILURE() << "the game restarts"; });
  const metagame::TowerOfFortuneProvider& tower = *services->Providers->TowerOfFortune;
  hub->PresentViewController(HubTest::MakeScreen("Tower"));
  t.Step(2);
  EXPECT_EQ(asked["getPlayerTowerOfFortune"], 0) << "the player may still climb the last one";
  hub->DismissPresentedViewController(true);
  ASSERT_TRUE(Until([&] {
    t.Step(0.2);
    return tower.HasActiveInstance(backend->GetServices().clock.Now());
  }));
  t.Step(5);
  EXPECT_EQ(asked["getPlayerTowerOfFortune"], 1);
  clock->now += 61;  // years ahead of the back end's clock, so its tower counts as over
  t.Until([&] { return asked["getPlayerTowerOfFortune"] == 2; });
}

// A card at its highest level has too few spare copies at first, so the player may pay with 50 wildcards.
TEST_F(HubUpkeepTest, WhetherThereIsATradeFollowsWhatThePlayerHas) {
  const std::string racket = "37f7510d-42fc-473c-b90d-60f4cf59480b",
                    wildcard(metagame::MetagameBoostersConfig::kWildcardCommonId);
  const auto own = [&](int32_t wildcards, int32_t copies = 3) {
    json::Value inventory = me->account->data["inventory"], items = inventory["items"];
    items.Set(
        racket,
        json::Object(
            {{"id", racket}, {"quantity", copies}, {"level", 11}, {"equipped", false}, {"new", false}}));
    inventory.Set("items", items);
    inventory.Set(
        "boosters",
        json::Object(
            {{wildcard, json::Object({{"id", wildcard}, {"quantity", wildcards}, {"isEquipped", false}})}}));
    me->account->data.Set("inventory", inventory);
    Load();
  };
  const metagame::CardTradeCache& trade = *services->Caches->MaxedCardTradeCache;
  own(70);
  EXPECT_TRUE(Until([&] {
    t.Step(0.2);
    return trade.PaidWithWildcards();
  }));
  own(40);
  EXPECT_TRUE(Until([&] {
    t.Step(0.2);
    return !trade.PlayerHasTradeAvailable();
  }));
  own(40, 500);
  clock->now += 301;
  EXPECT_TRUE(Until([&] {
    t.Step(0.2);
    return trade.PlayerHasTradeAvailable();
  }));
}

}  // namespace
}  // namespace ui
