#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "metagame/events/minigame_cache.h"
#include "metagame/online_player.h"

namespace metagame {

struct MinigamesTest : OnlineTest {
  static json::Value Ask(OnlinePlayer& player, const std::string& method,
                         json::Value parameters = json::Object()) {
    parameters.Set("gameType", "pop_a_barrel");
    return Wait(player.queue->RequestOffQueueAsync("metagame.miniGameHandler." + method, parameters));
  }
};

TEST_F(MinigamesTest, MatchesBringPointsAndPointsBringPrizesOnce) {
  StartBackend();
  OnlinePlayer player(*backend);
  const backend::Services& services = backend->GetServices();
  backend::Wallet(*player.account).AddTrophies(100, services);  // events begin with the second tour
  const auto balance = [&](const char* id) { return backend::Wallet(*player.account).Balance(id); };
  // The event's tokens are granted with the first request about it, even if that only asks for balances.
  Wait(player.queue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens"));
  EXPECT_EQ(balance("pop_a_barrel"), 3);

  const std::shared_ptr<const foundation::IClock> clock(&services.clock, [](auto) {});
  MetagamePopABarrelCache cache(clock, configuration::ShippedConfiguration(core::Folders::Content()));
  cache.UpdateCache(Ask(player, "getMinigameTemplate"));
  EXPECT_TRUE(cache.IsAvailable());
  const std::string event = cache.Instance()->EventItem->Id;

  const int64_t coins = balance("softCurrency");
  json::Value report = json::Parse(R"({"result": {"successfulBarrelHits": 50, "successfulBombs": 2}})");
  report.Set("matchId", Ask(player, "startMatch")["matchData"]["matchId"]);
  Ask(player, "trackProgress", json::Parse(R"({"gameTicks": 7})"));
  EXPECT_EQ(Ask(player, "rejoinMatch")["matchData"]["gameTicks"].Int(), 7);
  backend->GetServices().clock.Move(90);
  for (int answer = 0; answer < 2; ++answer)  // repeated, as the first answer may have been lost
    EXPECT_EQ(Ask(player, "finishMatch", report)["finishedMatch"]["matchXP"].Int(), 110);
  cache.UpdateCache(Ask(player, "getMinigameTemplate"));
  EXPECT_EQ(cache.Instance()->PlayerProgression.CurrentXP, 110);
  EXPECT_EQ(balance("pop_a_barrel"), 2);

  const json::Value all = json::Object({{"milestoneXP", 100}}), more = json::Object({{"milestoneXP", 250}});
  EXPECT_EQ(Ask(player, "claimMilestoneRewards", all)["rewards"][0]["quantity"].Int(), 200);
  EXPECT_THROW(Ask(player, "claimMilestoneRewards", all), net::MetagameClientResponseException);
  EXPECT_THROW(Ask(player, "claimMilestoneRewards", more), net::MetagameClientResponseException);
  EXPECT_EQ(balance("softCurrency"), coins + 200);

  // The next event starts over, with tokens of its own.
  backend->GetServices().clock.Move(7 * 86400);
  cache.UpdateCache(Ask(player, "getMinigameTemplate"));
  EXPECT_NE(cache.Instance()->EventItem->Id, event);
  EXPECT_TRUE(cache.IsAvailable());
  EXPECT_EQ(cache.Instance()->PlayerProgression.CurrentXP, 0);
  EXPECT_EQ(balance("pop_a_barrel"), 3);
}

}  // namespace metagame
