#include "backend/events/grand_tour.h"

#include "backend/inventory.h"
#include "backend/wallet.h"
#include "metagame/online_player.h"

namespace backend {

// The player has 1620 trophies with one champion. The tour opens at 1500.
class GrandTourTest : public metagame::OnlineTest {
 protected:
  GrandTourTest() {
    CopyContent();
    StartBackend();
    player = std::make_unique<metagame::OnlinePlayer>(*backend);
    Wallet(*player->account).Add("trophies", 1620);
  }
  json::Value Ask(const std::string& route, const json::Value& wish = json::Object()) {
    return Wait(player->queue->RequestOffQueueAsync("metagame." + route, wish));
  }
  json::Value Road() { return Ask("trophyRoadHandler.getPlayerProgression"); }
  std::string Claim(const json::Value& season, size_t marker) {
    const json::Value wish =
        json::Object({{"id", season["markers"][marker]["UID"]}, {"instanceId", season["id"]}});
    return CodeOf(
        player->queue->RequestOffQueueAsync("metagame.trophyRoadHandler.claimGrandTourMarker", wish));
  }
  int64_t Balance(const char* currency) { return Wallet(*player->account).Balance(currency); }
  static std::function<void(json::Value& settings)> Switched(bool isOn) {
    return [=](json::Value& settings) {
      settings.Set("GrandTourConfiguration", json::Object({{"Enabled", isOn}}));
    };
  }

  std::unique_ptr<metagame::OnlinePlayer> player;
};

TEST_F(GrandTourTest, ASeasonCountsWhatIsWonBeyondItsBeginning) {
  EXPECT_EQ(Road()["regularTours"]["separateGrandTour"], true);
  const json::Value season = Road()["grandTourCurrent"];
  EXPECT_EQ(season["trophies"], 120);
  EXPECT_EQ(season["minTrophiesToReset"], 1500);
  EXPECT_EQ(season["separateGrandTour"], true) << "games would say that trophies are reset";
  const int64_t coins = Balance("softCurrency");
  EXPECT_EQ(Claim(season, 0), "");
  EXPECT_EQ(Claim(season, 0), "DOZ-427");
  EXPECT_EQ(Claim(season, 2), "DOZ-403") << "it needs 150";
  EXPECT_EQ(Balance("softCurrency"), coins + 2000);

  const json::Value ranking =
      Ask("rankingHandler.getTopnGlobal", json::Object({{"type", "globalgrandtour"}}));
  EXPECT_EQ(ranking["self"]["trophies"], 120);
  EXPECT_EQ(ranking["self"]["rank"], season["ranking"]);

  const std::string champion = player->account->data["inventory"]["decks"][0]["character"].Text(),
                    second = "769722e0-5795-4a8e-8ae3-0ef6a259a185";
  Inventory inventory(*player->account, backend->GetServices());
  inventory.Earn(second, 1);
  inventory.Save();
  const auto changeStar = [&](const std::string& champion) {
    return CodeOf(player->queue->RequestOffQueueAsync("metagame.starChampionHandler.changeStarChampion",
                                                      json::Object({{"championID", champion}})));
  };
  EXPECT_EQ(changeStar(second), "");
  EXPECT_EQ(changeStar(second), "") << "the player may have heard no answer";
  EXPECT_EQ(changeStar(champion), "DOZ-403") << "once a season";
}

// Otherwise they would lead the rankings until they return.
TEST_F(GrandTourTest, PlayersWhoStayAwayLeaveASeasonToo) {
  const json::Value season = Road()["grandTourCurrent"];
  const std::string id = player->id;
  player.reset();
  Services& services = backend->GetServices();
  const auto trophies = [&] { return Wallet::BalanceOf(*services.players.Find(id), "trophies"); };
  const auto passSeason = [&] {
    services.clock.Move(28 * 86400);
    backend->Update();
  };
  ASSERT_TRUE(Until([&] { return services.sessionsOf(id).empty(); }));
  backend->Update();
  EXPECT_EQ(trophies(), 1620);
  passSeason();
  EXPECT_EQ(trophies(), 1500);

  // They still see how their last season ended, however many have passed.
  passSeason();
  services.Change([&] {
    EXPECT_EQ(GrandTour(*services.players.Find(id), services).Previous()["id"], season["id"]);
    return true;
  });
}

TEST_F(GrandTourTest, PlayersLastSeenWhileTheTourWasSwitchedOffLeaveASeasonToo) {
  Services& services = backend->GetServices();
  Road();
  backend->Update();
  ChangeDocument("remote_config", Switched(false));
  Ask("playerHandler.authenticate", json::Object({{"accessToken", player->accessToken}}));
  Ask("playerHandler.getPlayer");
  const std::string id = player->id;
  player.reset();
  ASSERT_TRUE(Until([&] { return services.sessionsOf(id).empty(); }));
  for (const auto& [isOn, seconds] : {std::pair(false, 1), {true, 1}, {true, 28 * 86400}}) {
    ChangeDocument("remote_config", Switched(isOn));
    services.clock.Move(seconds);
    backend->Update();
  }
  EXPECT_EQ(Wallet::BalanceOf(*services.players.Find(id), "trophies"), 1500);
}

TEST_F(GrandTourTest, PlayersWhoDisconnectAfterASeasonsEndLeaveItToo) {
  Road();
  const std::string id = player->id;
  Services& services = backend->GetServices();
  const auto trophiesAfter = [&](int64_t seconds) {
    services.clock.Move(seconds);
    backend->Update();
    return Wallet::BalanceOf(*services.players.Find(id), "trophies");
  };
  EXPECT_EQ(trophiesAfter(28 * 86400), 1620) << "their game still shows them";
  player.reset();
  ASSERT_TRUE(Until([&] { return services.sessionsOf(id).empty(); }));
  EXPECT_EQ(trophiesAfter(1), 1500);
}

TEST_F(GrandTourTest, PlayersWhoseGameChangesToAnotherAccountLeaveAnEndedSeason) {
  const metagame::OnlinePlayer other(*backend);
  Road();
  backend->GetServices().clock.Move(28 * 86400);
  backend->Update();
  EXPECT_EQ(Balance("trophies"), 1620);
  Ask("playerHandler.authenticate", json::Object({{"accessToken", other.accessToken}}));
  EXPECT_EQ(Balance("trophies"), 1500);
}

TEST_F(GrandTourTest, ItsEndGivesWhatWasReachedOnceAndTakesTheTrophies) {
  Wallet(*player->account).Add("trophies", 40);
  const json::Value season = Road()["grandTourCurrent"];
  EXPECT_EQ(Claim(season, 0), "");
  const int64_t gems = Balance("hardCurrency");

  backend->GetServices().clock.Move(28 * 86400);
  const json::Value account = Ask("playerHandler.getPlayer")["player"];
  EXPECT_EQ(account["trophies"], 1500);
  EXPECT_EQ(account["hardCurrency"], gems) << "the road brings them";
  EXPECT_EQ(account["chests"]["pendingChests"].Size(), 5);
  const json::Value road = Road();
  EXPECT_EQ(road["grandTourPrevious"]["id"], season["id"]);
  EXPECT_EQ(road["grandTourPrevious"]["trophies"], 160);
  EXPECT_EQ(road["grandTourCurrent"]["trophies"], 0);
  EXPECT_EQ(road["grandTourCurrent"]["markers"][0]["isClaimed"], false);
  ASSERT_EQ(road["rewards"].Size(), 1) << "bags wait among the others";
  EXPECT_EQ(road["rewards"][0]["quantity"], 200);
  EXPECT_TRUE(Road()["rewards"].IsNull()) << "the game would add them to its balances again";
  const auto logIn = [&] {
    Ask("playerHandler.authenticate", json::Object({{"accessToken", player->accessToken}}));
  };
  logIn();
  EXPECT_EQ(Road()["rewards"], road["rewards"]) << "the first answer may have been lost";
  EXPECT_EQ(Balance("hardCurrency"), gems + 200);
  Ask("playerHandler.getPlayer");
  logIn();
  EXPECT_TRUE(Road()["rewards"].IsNull()) << "the game heard of them before it loaded the player";

  const std::string id = player->id;
  player.reset();
  backend.reset();
  StartBackend();
  Services& services = backend->GetServices();
  services.clock.Move(28 * 86400);
  services.Change([&] {
    GrandTour after(*services.players.Find(id), services);
    EXPECT_EQ(after.Previous()["trophies"], 160);
    return after.TakePrizes().IsNull();
  });
  EXPECT_EQ(Wallet(*services.players.Find(id)).Balance("hardCurrency"), gems + 200);
}

TEST_F(GrandTourTest, SwitchingItOffGivesUnclaimedPrizesOnceAndLeavesTheTrophies) {
  Wallet(*player->account).Add("trophies", 40);
  EXPECT_EQ(Claim(Road()["grandTourCurrent"], 0), "");
  const int64_t coins = Balance("softCurrency"), gems = Balance("hardCurrency");
  ChangeDocument("remote_config", Switched(false));
  for (int start = 0; start < 2; ++start) {
    const json::Value account = Ask("playerHandler.getPlayer")["player"];
    EXPECT_EQ(account["hardCurrency"], gems + 200);
    EXPECT_EQ(account["chests"]["pendingChests"].Size(), 5);
    EXPECT_EQ(account["softCurrency"], coins) << "the player had claimed these";
  }

  Wallet(*player->account).Add("trophies", 30);
  backend->GetServices().clock.Move(28 * 86400);
  ChangeDocument("remote_config", Switched(true));
  const json::Value road = Road();
  EXPECT_EQ(road["regularTours"]["trophies"], 1690);
  EXPECT_EQ(road["grandTourCurrent"]["trophies"], 190);
  EXPECT_TRUE(road["rewards"].IsNull());
}

// The player's game has loaded documents without a grand tour.
TEST_F(GrandTourTest, PlayersWhoAreOnlineWhenItIsSwitchedOnEnterWithAllTheirTrophies) {
  ChangeDocument("remote_config", Switched(false));
  Ask("playerHandler.authenticate", json::Object({{"accessToken", player->accessToken}}));
  SaveDocument("remote_config", Switched(true));
  Ask("playerHandler.getPlayer");
  const std::string id = player->id;
  player.reset();
  Services& services = backend->GetServices();
  ASSERT_TRUE(Until([&] { return services.sessionsOf(id).empty(); }));
  services.clock.Move(1);
  backend->Update();
  EXPECT_EQ(services.players.Find(id)->data["grandTour"]["maxTrophies"], 120);
}

TEST_F(GrandTourTest, EqualPlayersHaveTheSameRankOnTheRoadAsInTheRanking) {
  const metagame::OnlinePlayer other(*backend);
  Wallet(*other.account).Add("trophies", 1620);
  const auto compare = [&](const metagame::OnlinePlayer& one) {
    const auto ask = [&](const char* route, const json::Value& wish) {
      return Wait(one.queue->RequestOffQueueAsync(route, wish));
    };
    const json::Value road = ask("metagame.trophyRoadHandler.getPlayerProgression", json::Object()),
                      ranking = ask("metagame.rankingHandler.getTopnGlobal",
                                    json::Object({{"type", "globalgrandtour"}}));
    EXPECT_EQ(road["grandTourCurrent"]["ranking"], ranking["self"]["rank"]);
  };
  compare(*player);  // enters the tour
  compare(other);
  compare(*player);
}

}  // namespace backend
