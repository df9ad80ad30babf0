#include "../model/clock_at.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/champion_badge.h"
#include "metagame/events/gacha.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player.h"

namespace metagame {
namespace {

struct EventSwitches final : configuration::ReleaseRuntimeConfiguration {
  EventSwitches() {
    _remote.ChampionBadge = {.Enabled = true, .MaxRefuseCountPerLevel = {{"1", 2}}};
    _remote.FreeKickConfiguration.Enabled = true;
    _remote.PopABarrelConfiguration.PopABarrelEnabled = true;
    _remote.BossModeConfiguration.Enabled = true;
    _remote.GachaConfiguration = {
        .Enabled = true, .GachaDisableBuyTicketsSeconds = 3600, .TourIdToUnlock = "Tour2"};
  }
};

struct Tokens {
  PlayerTokensCache cache;
  explicit Tokens(int32_t amount) { cache.AddTokenReward({{"free_kick", amount}}); }
};

class EventCachesTest : public core::EngineTest {
 protected:
  static constexpr int64_t kDay = 86400, kStart = 1'893'456'000;  // 2030-01-01

  EventCachesTest() {
    player = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", "token", "id"), seen,
        MetagamePlayerCache::Configs{configs.TourConfig, std::make_shared<MetagamePacksConfig>(), nullptr},
        configuration);
    player->UpdateCache(json::Parse(R"({"trophies": 1000, "maxTrophies": 1000, "numberOfWins": 9})"));
  }
  static json::Value Event(const std::string& metadata = "{}") {
    return json::Parse(R"({"ID": "event-1", "Type": "free_kick", "VisibleDate": "2029-12-25T00:00:00Z",
      "StartDate": "2030-01-01T00:00:00Z", "EndDate": "2030-01-08T00:00:00Z", "RemovalDate": "2030-01-08T00:00:00Z",
      "EntryLimitDate": "2030-01-08T00:00:00Z", "Metadata": )" +
                       metadata + "}");
  }

  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<EventSwitches> configuration = std::make_shared<EventSwitches>();
  const std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(kStart);
  const std::shared_ptr<LifetimeEvents> seen = std::make_shared<LifetimeEvents>();
  std::shared_ptr<MetagamePlayerCache> player;
};

TEST_F(EventCachesTest, BullseyeFollowsItsTimesAndTickets) {
  MetagameBullseyeCache cache({player, seen, configs.EventsConfig, configs.TourConfig, clock});
  std::string log;
  const auto observer =
      cache.AddCacheObserverCallback([&](const MetagameBullseyeCache&) { log += "changed "; }, true);
  const auto tickets = cache.AddedTickets.Add([&](int32_t total) { log += std::to_string(total) + " "; });
  cache.UpdateCache(json::Parse(R"({"bullseyeupdate": {"tickets": 3}})"));
  EXPECT_FALSE(cache.IsAvailable() || cache.ShouldSeeNewEvent());

  json::Value event =
      json::Parse(R"({"active": true, "tickets": 1, "ticketsFree": 1, "highscore": 10, "id": "a",
      "startDate": "2030-01-01T00:00:00Z", "openDate": "2030-01-02T00:00:00Z", "closeDate": "2030-01-04T00:00:00Z",
      "endDate": "2030-01-05T00:00:00Z", "ticketPacks": ["pack"],
      "rewards": [{"score": 5, "items": {"rare": 2, "mythical": 1}}]})");
  cache.UpdateCache(json::Object({{"bullseye", event}}));
  EXPECT_TRUE(cache.IsAvailable() && cache.ShouldSeeNewEvent() && cache.ShouldSeeFreeTicket());
  EXPECT_FALSE(cache.IsActive() || cache.IsLastHours());
  EXPECT_EQ(cache.Rewards().front().State, "notavailable");
  EXPECT_EQ(cache.Rewards().front().Items.at(ItemRarity::UNKNOWN), 1);
  cache.SetSeen(MetagameBullseyeCache::Notice::NewEvent);
  EXPECT_FALSE(cache.ShouldSeeNewEvent());

  log.clear();
  cache.UpdateCache(json::Parse(R"({"bullseyeupdate": {"tickets": 2}})"));
  cache.SpendTicket();
  cache.SpendTicket();
  cache.UpdateHighscore(4);
  EXPECT_EQ(cache.CurrentBullseye()->Tickets, 1);
  EXPECT_EQ(cache.CurrentBullseye()->Highscore, 10);
  cache.AddTickets(0);
  cache.AddTickets(2);
  EXPECT_EQ(log, "changed changed 3 ");

  // Remaining tickets can be used until the end.
  clock->now = kStart + 3 * kDay;
  EXPECT_TRUE(cache.IsActive() && cache.IsLastHours());
  event.Set("tickets", 0);
  event.Set("id", "b");
  cache.UpdateCache(json::Object({{"bullseye", event}}));
  EXPECT_TRUE(cache.IsAvailable() && cache.ShouldSeeNewEvent());
  EXPECT_FALSE(cache.IsActive());

  event.Set("id", "c");
  event.Set("endDate", "");
  EXPECT_THROW(cache.UpdateCache(json::Object({{"bullseye", event}})), core::Error);
  EXPECT_EQ(cache.CurrentBullseye()->Id, "b");
}

TEST_F(EventCachesTest, MinigamesCostTokensByLevel) {
  const auto pass = core::Make<MetagameFreeKickPassCache>(seen);
  MetagameFreeKickCache cache(clock, configuration, pass);
  EXPECT_FALSE(cache.IsAvailable() || cache.IsViewable() || cache.IsOnFinal24Hours());

  json::Value data = json::Parse(R"({"playerProgression": {"currentXP": 120, "milestones": [
      {"requiredXP": 0, "type": "level"}, {"requiredXP": 100, "type": "level"}, {"requiredXP": 250, "type": "level"}]},
    "entryTokensPerLevel": {"0": 1, "1": 3}, "characterID": "carla"})");
  data.Set("eventItem", Event());
  cache.UpdateCache(data);
  EXPECT_TRUE(cache.IsAvailable());
  EXPECT_FALSE(cache.PlayerHasEnoughTicketsToPlay(Tokens(2).cache));
  EXPECT_TRUE(cache.PlayerHasEnoughTicketsToPlay(Tokens(3).cache));
  EXPECT_FALSE(pass->Pass());

  clock->now = kStart + 6 * kDay;
  EXPECT_TRUE(cache.IsOnFinal24Hours());
  clock->now -= 1;
  EXPECT_FALSE(cache.IsOnFinal24Hours());

  data.Remove("entryTokensPerLevel");
  cache.UpdateCache(data);
  EXPECT_THROW(cache.PlayerHasEnoughTicketsToPlay(Tokens(3).cache), core::OutOfRange);

  MetagamePopABarrelCache barrels(clock, configuration);
  barrels.UpdateCache(data);
  barrels.UpdateClaimedMilestoneRewards(100);
  const auto& milestones = barrels.Instance()->PlayerProgression.Milestones;
  EXPECT_TRUE(milestones[1].Claimed && !milestones[2].Claimed);
  data.Remove("playerProgression");
  EXPECT_THROW(barrels.UpdateCache(data), core::Error);
  EXPECT_TRUE(barrels.IsAvailable());
}

TEST_F(EventCachesTest, TheFreeKickPassTellsWhatGoalsReach) {
  MetagameFreeKickPassCache cache(seen);
  std::string log;
  const auto connection =
      cache.IncrementedScore.Add([&](const auto&, const RewardsTrack::Progress& progress) {
        log += std::to_string(progress.Amount) + (progress.UnlockedMilestone ? "! " : " ");
      });
  const json::Value pass =
      json::Parse(R"({"instanceId": "1", "score": 9, "lastClaimedFreeScore": 0, "milestones": [
      {"requiredScore": 10, "freeReward": [{"amount": 1}]}, {"requiredScore": 20, "paidReward": [{"amount": 1}]},
      {"requiredScore": 30}]})");
  cache.UpdateCache(json::Object({{"payload", pass}}));
  EXPECT_FALSE(cache.HasUnclaimedReachedFreeMilestone());
  cache.ApplyMatchProgress(0);
  cache.ApplyMatchProgress(1);
  cache.ApplyMatchProgress(9);
  EXPECT_EQ(log, "1! 9 ");
  EXPECT_TRUE(cache.HasUnclaimedReachedFreeMilestone());
  EXPECT_FALSE(cache.HasUnclaimedReachedPaidMilestone());  // the player hasn't bought the pass
  cache.ApplyClaimLocally(false);
  EXPECT_FALSE(cache.HasUnclaimedReachedFreeMilestone());
  cache.MarkSeenReachedScore(10);

  json::Value other = pass;
  other.Set("instanceId", "2");
  other.Set("score", 50);
  cache.UpdateCache(other);
  EXPECT_EQ(cache.SeenReachedScore(), 0);
  cache.UpdateCache(pass);
  EXPECT_EQ(cache.SeenReachedScore(), 10);
  EXPECT_EQ(log, "1! 9 ");
}

TEST_F(EventCachesTest, BossesWaitTheirTurn) {
  MetagameBossModeCache cache(clock, configuration);
  EXPECT_FALSE(cache.IsAvailable());
  EXPECT_EQ(cache.CurrentStage(), 1);
  cache.UpdateCache(
      json::Object({{"eventItem", Event(R"({"currentStage": 2, "bossModeType": "lucky_block", "stages": [
      {"stage": 1}, {"stage": "one"}, 7, {"stage": 2, "reward": {"skins": ["hat", 4]}, "botDeck": 5,
       "giant": {"dynamicCourtTargets": [{"center": {"x": 2}}, {}]}},
      {"stage": 3, "botDeck": ["shoes", {}]}]})")}}));
  EXPECT_TRUE(cache.IsAvailable());
  EXPECT_EQ(cache.BossModeType(), BossModeType::LuckyBlock);
  const std::vector<BossModeStage>& stages = cache.Stages();
  ASSERT_EQ(stages.size(), 3u);
  EXPECT_EQ(stages[0].State, BossModeStageState::Completed);
  EXPECT_EQ(stages[1].State, BossModeStageState::Current);
  EXPECT_EQ(stages[2].State, BossModeStageState::Locked);
  EXPECT_EQ(stages[1].Giant->Targets[0].X, 2);
  EXPECT_EQ(stages[1].Giant->Targets[1].Scale, 1);
  EXPECT_EQ(stages[1].Reward.Skins, std::vector<std::string>{"hat"});
  EXPECT_EQ(stages[2].BotDeck, std::vector<std::string>{"shoes"});
  cache.UpdateActiveEvent(nullptr);
  EXPECT_TRUE(cache.Stages().empty() && !cache.IsAvailable());
}

TEST_F(EventCachesTest, TheAcademySellsTicketsUntilShortlyBeforeItsEnd) {
  MetagameGachaCache cache({player, clock, configuration, seen});
  const json::Value academy = json::Parse(R"({"response": {"gachaInstanceInformation": {"id": "gacha-1",
      "startDate": "2030-01-01T00:00:00Z", "endDate": "2030-01-29T00:00:00Z", "removalDate": "2030-01-29T00:00:00Z",
      "tours": {}}, "playerGachaInformation": {"tour": "Tour1"}}})");
  cache.UpdateCache(academy);
  EXPECT_TRUE(cache.IsAvailable() && cache.IsTicketPurchaseAvailable());
  clock->now = kStart + 28 * kDay - 3599;
  EXPECT_TRUE(cache.IsAvailable() && !cache.IsTicketPurchaseAvailable());
  clock->now = kStart + 28 * kDay + 1;
  EXPECT_FALSE(cache.IsAvailable());
  clock->now = kStart;
  EXPECT_THROW(cache.UpdateCache(json::Object()), core::Error);
  EXPECT_TRUE(cache.IsAvailable());
  cache.UpdateCache(json::Parse(R"({"response": null})"));
  EXPECT_FALSE(cache.IsAvailable() || cache.IsOnFinal24Hours());
}

TEST_F(EventCachesTest, MatchesFillTheChampionBadge) {
  const auto config = std::make_shared<MetagameChampionBadgeConfig>(configuration);
  json::Value tours = json::Object();
  tours.Set(player->HighestUnlockedTour().TourId, json::Parse(R"([
      {"hardCurrencyPerPoint": 3, "level": 1, "maxHardCurrency": 100, "minHardCurrency": 40},
      {"hardCurrencyPerPoint": 4, "level": 2, "maxHardCurrency": 200, "minHardCurrency": 80}])"));
  config->UpdateConfig(json::Object(
      {{"content",
        json::Object({{"championBadges", json::Object({{"default", tours}})}, {"timeToExpire", "24h"}})}}));
  MetagameChampionBadgeCache cache({clock, config, player, seen, std::make_shared<PlayerTutorialCache>()});

  cache.UpdateAfterMatch(12);
  EXPECT_TRUE(cache.HasJustUnlocked() && cache.CannotBuy());
  EXPECT_EQ(cache.Current().HardCurrency, 36);
  cache.UpdateInstancesCache(json::Parse(R"({"championBadgeInstances": {
      "eventTypes": {"double": {"HardCurrencyPerPointMultiplier": 1.5}},
      "events": [{"startTime": "2030-01-02T00:00:00Z", "endTime": "2030-01-03T00:00:00Z", "eventType": "double"},
                 {"startTime": "2030-01-05T00:00:00Z", "endTime": "2030-01-06T00:00:00Z", "eventType": "unknown"}]}})"));
  clock->now = kStart + kDay;
  cache.UpdateAfterMatch(12);
  EXPECT_EQ(cache.Current().HardCurrency, 90);
  cache.UpdateAfterMatch(12);
  EXPECT_TRUE(cache.JustBecameFull() && cache.CanBuyAndIsFull() && cache.ShouldShowChampionBadgePopup());
  cache.SetCurrentBadgeFullAsSeen();
  EXPECT_FALSE(cache.ShouldShowChampionBadgePopup());

  // The badge stays while any kind of badge event runs. Then the player gets a last offer.
  clock->now = kStart + 4 * kDay;
  EXPECT_TRUE(cache.IsExpired() && cache.IsActive() && !cache.ShouldShowChampionBadgePopup());
  clock->now = kStart + 6 * kDay;
  EXPECT_TRUE(cache.IsLastChance() && cache.ShouldShowChampionBadgePopup());
  cache.UpdateAfterLastChance();
  cache.UpdateAfterLastChance();
  cache.ResetCacheAfterLastChance();
  EXPECT_TRUE(cache.HasBadge());
  EXPECT_EQ(cache.Current().HardCurrency, 0);

  json::Value badge = json::Parse(
      R"({"hardCurrency": 100, "level": 1, "usedLastChance": false, "refuseCount": 1, "expiresAt": "1970-01-01T00:00:00Z"})");
  badge.Set("tourID", player->HighestUnlockedTour().TourId);
  cache.UpdateCache(json::Object({{"championBadge", badge}}));
  cache.UpdateAfterLastChance();
  cache.ResetCacheAfterLastChance();
  cache.UpdateAfterMatch(12);
  EXPECT_FALSE(cache.HasBadge());  // the player has refused it often enough

  cache.UpdateCache(json::Object({{"championBadge", badge}}));
  cache.UpdateAfterClaim();
  EXPECT_EQ(cache.CurrentBadge()->MaxHardCurrency, 200);
  for (int badge = 0; badge < 2; ++badge) {
    cache.UpdateAfterClaim();
    EXPECT_EQ(cache.Current().Level, 2) << "the highest level comes again";
    cache.UpdateAfterMatch(60);
    EXPECT_TRUE(cache.ShouldShowChampionBadgePopup());
    cache.SetCurrentBadgeFullAsSeen();
    EXPECT_FALSE(cache.ShouldShowChampionBadgePopup());
  }
}

}  // namespace
}  // namespace metagame
