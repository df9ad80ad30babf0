#include "backend/events/player_league.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/lost_answer.h"
#include "metagame/model/clock_at.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/social/metagame_leagues_client.h"
#include "metagame/social/ranking_clients.h"

namespace metagame {

// For tests that set the back end's answers in its controls.
class SocialTest : public OnlineTest {
 protected:
  struct Me final : IMetagamePlayerCacheReadonly {
    std::string id = "me", nothing;
    const std::string& PublicId() const override { return id; }
    const std::string& Name() const override { return nothing; }
    const std::string& ProviderUserPicUrl() const override { return nothing; }
    int32_t Trophies() const override { return 0; }
    int32_t TotalMatches() const override { return 0; }
    int32_t Wins() const override { return 0; }
  };

  SocialTest() {
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
  }
  void Answer(const std::string& route, const json::Value& payload, const char* code = "DOZ-200") {
    answers.Set("metagame." + route, json::Object({{"code", code}, {"payload", payload}}));
    core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                      json::Write(json::Object({{"answers", answers}})));
  }

  json::Value answers = json::Object();
  std::unique_ptr<OnlinePlayer> player;
  const std::shared_ptr<Me> me = std::make_shared<Me>();
};

TEST_F(SocialTest, RankingsDoWithoutRowsThatCantBeRead) {
  Answer("rankingHandler.getCharacterTopnGlobal", json::Parse(R"({
      "players": [{"rank": 1, "trophies": 900, "name": "Ann", "publicId": "ann", "winStreak": 2, "status": "playing"},
                  {"rank": 2, "trophies": 800, "name": "Bob", "publicId": "bob"}, null,
                  {"rank": 3, "trophies": 700, "name": "Me", "publicId": "me", "winStreak": 0, "status": "offline"}],
      "self": {"rank": 3}})"));
  const logging::Capture log;
  const LeaderboardData data =
      Wait(MetagameRankingClient(player->queue, me).GetGlobalRanking(RankingType::GlobalGrandTour, "c1"));
  ASSERT_EQ(data.Players.size(), 2);
  EXPECT_EQ(data.Players[0].OnlineStatus, PlayerOnlineStatus::Playing);
  EXPECT_TRUE(data.Players[1].IsPlayer && data.Players[1].IsOnline());
  EXPECT_FALSE(data.Self);
  EXPECT_TRUE(log.Contains(R"("count":3)"));
}

TEST_F(SocialTest, PlayersClimbFromLeagueToLeague) {
  const auto configs = MetagameConfigCollection::Offline();
  const auto leagues = std::make_shared<MetagameLeaguesConfig>();
  leagues->UpdateConfig(json::Parse(R"({"content": {"duration": "7.00:00:00", "types": {
      "a": {"total": 50, "difficulty": 1, "rewardMultiplier": 1, "type": "junior1", "nameKey": "a", "rewards": []},
      "b": {"total": 50, "difficulty": 2, "rewardMultiplier": 1, "type": "challenger1", "nameKey": "b",
            "rewards": []}}}})"));
  const auto clock = std::make_shared<ClockAt>(1'736'121'601);  // a second into 2025-01-06
  const auto cache = std::make_shared<MetagamePlayerLeagueCache>(leagues, clock, me);
  const auto bags = std::make_shared<MetagameBagCache>(configs.BagsConfig, nullptr, clock);
  MetagameLeaguesClient client(player->queue, cache, bags, configs.TourConfig, configs.ClubSlamConfig);

  cache->UpdateCache(json::Parse(R"({"leaderboardId": "l1", "type": "professional", "rank": 9,
      "validUntil": "2025-01-06T00:00:00+00:00"})"));
  EXPECT_EQ(cache->MaxLeagueType(), "junior1");
  EXPECT_EQ(cache->LeagueSecondsLeft(), -1);

  const auto ranking = [](int32_t rank) {
    return json::Object(
        {{"players", json::Array({json::Object(
                         {{"publicId", "me"}, {"earnings", 70}, {"rank", rank}, {"name", "Me"}})})},
         {"up", 5},
         {"down", 6}});
  };
  Answer("leagueHandler.getTopnLeague", ranking(7));
  EXPECT_EQ(Wait(client.GetTopnLeague()).Entries.at(0).Earnings, 70);
  EXPECT_EQ(cache->PlayerPreviousPosition(), 9);
  Answer("leagueHandler.getTopnLeague", ranking(4));
  EXPECT_EQ(Wait(client.GetTopnLeague()).Entries.at(0).Rank, 7);
  EXPECT_EQ(Wait(client.GetTopnLeague({}, true)).Entries.at(0).Rank, 4);

  // Requests with a time-out may fail without consequences: the game doesn't start over.
  int32_t aborts = 0;
  player->lanes->SetAbortCallback([&](const auto&, const auto&) { ++aborts; });
  Answer("leagueHandler.getTopnLeague", {}, "DOZ-500");
  EXPECT_EQ(CodeOf(client.GetTopnLeague(2, true)), "DOZ-500");
  EXPECT_EQ(aborts, 0);
  Answer("leagueHandler.getTopnLeague", ranking(4));

  json::Value change = ranking(1);
  change.Set("playerLeague", json::Parse(R"({"leaderboardId": "l2", "type": "expert", "rank": 1,
      "validUntil": "2025-01-13T00:00:00Z"})"));
  Answer("leagueHandler.changeLeague", change);
  EXPECT_EQ(Wait(client.ChangeLeague()).League.Type, "challenger1");
  EXPECT_FALSE(cache->LeagueExpired());
  EXPECT_EQ(Wait(client.GetTopnLeague()).Entries.at(0).Rank, 4);  // loaded again

  Answer("leagueHandler.getLeaguePointsData", json::Parse(R"({"leaguePointsSpec": {
      "tour": [{"matchDescriptor": "Tour2", "winner": 5, "loser": 1}]}})"));
  EXPECT_EQ(Wait(client.GetMatchInfo()).TourMatchInfo.at(0).WinnerPoints, 5);
}

TEST_F(SocialTest, PlayersSeeHowTheirLeagueEndedEvenIfTheConnectionBreaksMeanwhile) {
  const logging::Capture log;
  backend::Services& services = backend->GetServices();
  services.Change([&] {
    backend::PlayerLeague(*player->account, services).AddPoints(1000);
    return true;
  });
  services.clock.Move(7 * 86'400);
  const auto configs = MetagameConfigCollection::Offline();
  const auto clock = std::make_shared<ClockAt>(services.clock.Now());
  const auto bags = std::make_shared<MetagameBagCache>(configs.BagsConfig, nullptr, clock);
  MetagameLeaguesClient client(player->queue,
                               std::make_shared<MetagamePlayerLeagueCache>(configs.LeaguesConfig, clock, me),
                               bags, configs.TourConfig, configs.ClubSlamConfig);
  const auto change = LoseAnswer<MetagameLeaguesClient::Change>(
      *player, "metagame.leagueHandler.changeLeague", [&] { return client.ChangeLeague(); });
  ASSERT_TRUE(change.HasSucceeded());
  EXPECT_EQ(change.Get().Ranking.Entries.at(0).Earnings, 1000);
  EXPECT_EQ(change.Get().Bags.size(), 1);
  EXPECT_TRUE(bags->HasPendingChest());
}

}  // namespace metagame
