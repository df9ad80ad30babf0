#include "backend/events/closed_events.h"

#include "backend/events/blitz.h"
#include "backend/events/bullseye.h"
#include "backend/events/event_calendar.h"
#include "backend/events/tournaments.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "metagame/online_player.h"

namespace backend {

class ClosedEventsTest : public metagame::OnlineTest {
 protected:
  ClosedEventsTest() {
    CopyContent();
    StartBackend();
    player = std::make_unique<metagame::OnlinePlayer>(*backend);
  }
  // Changes members of remote_config.json.
  void Configure(const char* changes) {
    ChangeDocument("remote_config", [&](json::Value& settings) {
      const json::Value all = json::Parse(changes);
      for (const auto& [name, value] : all.Members()) settings.Set(name, value);
    });
  }
  void Store(const json::Value& members) {
    backend->GetServices().Change([&] {
      for (const auto& [name, value] : members.Members()) player->account->data.Set(name, value);
      return true;
    });
  }
  json::Value Ask(const std::string& route, const json::Value& wish = json::Object()) {
    return Wait(player->queue->RequestOffQueueAsync("metagame.playerHandler." + route, wish));
  }
  // Loads the game, and returns how many coins this has given the player.
  int64_t CoinsOfNextStart() {
    const int64_t before = Wallet(*player->account).Balance("softCurrency");
    return Ask("getPlayer")["player"]["softCurrency"].Int() - before;
  }

  std::unique_ptr<metagame::OnlinePlayer> player;
};

TEST_F(ClosedEventsTest, UnclaimedPrizesAreGivenOnce) {
  json::Value records = json::Parse(R"({
      "bossMode": {"event": "boss_mode-1", "stage": 2, "rewards": [{"softCurrency": 1}], "match": null},
      "bullseye": {"event": "bullseye-1", "freeTickets": 0, "prizes": [0, 1]},
      "towerOfFortune": {"playthroughId": "run", "instanceId": "tower-1", "towerLevel": 3,
          "gameState": "Playing", "rewards": {"softCurrency": 20}},
      "tournament": {"league": "junior", "rounds": [{"scores": [{"own": 99, "others": 0}]},
                                                    {"scores": [{"own": 99, "others": 0}]}]}})");
  json::Value cup = records["tournament"];
  cup.Set("event", FindEvent(backend->GetServices(), "tournament").number - 1);
  records.Set("tournament", cup);
  Store(records);
  EXPECT_EQ(CoinsOfNextStart(), 0) << "their screens give it";

  Configure(
      R"({"EnableTournaments": false, "EnableBullseye": false, "BossModeConfiguration": {"Enabled": false},
                "TowerOfFortuneConfiguration": {"Enabled": false}})");
  constexpr int64_t wonCup = 10 * 300, bullseye = 100 + 150, bosses = 1, tower = 20;
  EXPECT_EQ(CoinsOfNextStart(), wonCup + bullseye + bosses + tower);
  EXPECT_EQ(CoinsOfNextStart(), 0);
}

TEST_F(ClosedEventsTest, PrizesOfEventsThatAreNoLongerListedAreStillGiven) {
  Store(json::Parse(R"({
      "bossMode": {"event": "boss_mode-1", "stage": 2, "rewards": [{"softCurrency": 1}], "match": null},
      "bullseye": {"event": "bullseye-1", "freeTickets": 0, "prizes": [0]}})"));
  ChangeDocument("event_calendar", [](json::Value& calendar) {
    for (const char* event : {"boss_mode", "bullseye"}) {
      json::Value rule = calendar[event];
      rule.Set("isListed", false);
      calendar.Set(event, rule);
    }
  });
  EXPECT_EQ(CoinsOfNextStart(), 1 + 100);
  EXPECT_EQ(CoinsOfNextStart(), 0);
}

TEST_F(ClosedEventsTest, AnUnfinishedTowerGivesItsPrizesOnlyOnceItsWeekIsOver) {
  Configure(R"({"TowerOfFortuneConfiguration": {"Enabled": false}})");
  Store(json::Object(
      {{"towerOfFortune", json::Object({{"instanceId", FindEvent(backend->GetServices(), "tower").id},
                                        {"gameState", "Playing"},
                                        {"rewards", json::Object({{"softCurrency", 20}})}})}}));
  EXPECT_EQ(CoinsOfNextStart(), 0);
  backend->GetServices().clock.Move(7 * 86400);
  EXPECT_EQ(CoinsOfNextStart(), 20);
}

// Games show no way into an event that is switched off, but a modified game may ask all the same.
TEST_F(ClosedEventsTest, NobodyEntersAnEventThatIsSwitchedOff) {
  Services& services = backend->GetServices();
  Player& account = *player->account;
  account.data.Set("league", json::Object({{"type", "junior1"}, {"earnings", 0}}));
  Wallet(account).Add("trophies", 700);
  Wallet(account).Add("maxTrophies", 700);
  Wallet(account).Add("softCurrency", 1000);
  const auto enters = [&](const char* event) {
    try {
      if (event == std::string_view("bullseye"))
        Bullseye(services, account).Start();
      else if (event == std::string_view("blitz"))
        Blitz(services, account).SignUp();
      else
        Tournaments(services, account).SignUp("junior", false, {});
      return true;
    } catch (const Refusal&) {
      return false;
    }
  };
  const auto switchAll = [&](bool isOn) {
    Configure(json::Write(json::Object({{"EnableTournaments", isOn},
                                        {"EnableBullseye", isOn},
                                        {"BlitzConfiguration", json::Object({{"Enabled", isOn}})}}))
                  .c_str());
  };
  for (const char* event : {"bullseye", "blitz", "tournament"}) {
    SCOPED_TRACE(event);
    services.clock.Move(FindEvent(services, event, 1).start + 60 - services.clock.Now());
    switchAll(false);
    EXPECT_FALSE(enters(event));
    switchAll(true);
    EXPECT_TRUE(enters(event));
  }
  switchAll(false);
  EXPECT_TRUE(enters("tournament")) << "the player has signed up, and their game has missed the answer";
}

TEST_F(ClosedEventsTest, APrizeThatCantBeGivenKeepsNobodyOutOfTheGame) {
  Configure(R"({"BossModeConfiguration": {"Enabled": false}})");
  const json::Value record = json::Parse(
      R"({"event": "boss_mode-1", "stage": 3, "rewards": [{"softCurrency": 200}, {"items": {"gone": 1}}],
          "match": null})");
  Store(json::Object({{"bossMode", record}}));
  for (int start = 0; start < 2; ++start)
    EXPECT_EQ(CoinsOfNextStart(), 0) << "half of it would come each time";
  EXPECT_EQ(player->account->data["bossMode"], record);
}

TEST_F(ClosedEventsTest, ReturningPlayersGetNoPresentWhileWelcomePresentsAreOff) {
  const auto returnAfterMonth = [&] {
    Ask("authenticate", json::Object({{"accessToken", player->accessToken}}));
    backend->GetServices().clock.Move(30 * 86400);
    Ask("authenticate", json::Object({{"accessToken", player->accessToken}}));
    return Ask("getPlayer")["player"]["reengagement"];
  };
  EXPECT_TRUE(returnAfterMonth().Contains("welcomeCharacter"));
  Configure(R"({"ReengagementConfiguration": {"Enabled": true, "WelcomeCharacterEnabled": false}})");
  const json::Value unwelcomed = returnAfterMonth();
  EXPECT_FALSE(unwelcomed.Contains("welcomeCharacter"));
  EXPECT_EQ(unwelcomed["firstSession"]["isReengagementFirstSession"], true);
}

// The game stays connected, so it needn't show its token again until the next login.
TEST_F(ClosedEventsTest, APlayerWhoPlaysOnWithoutLoggingInIsNotWelcomedBack) {
  for (const auto& [route, isWelcomed] : {std::pair("metagame.chestHandler.getPlayerChests", false),
                                          {"connector.healthCheckHandler.healthCheck", true}}) {
    Ask("authenticate", json::Object({{"accessToken", player->accessToken}}));
    for (int visit = 0; visit < 3; ++visit) {
      backend->GetServices().clock.Move(5 * 86'400);
      Wait(player->queue->RequestOffQueueAsync(route, json::Object()));
    }
    Ask("authenticate", json::Object({{"accessToken", player->accessToken}}));
    EXPECT_EQ(Ask("getPlayer")["player"]["reengagement"].Contains("welcomeCharacter"), isWelcomed) << route;
  }
}

TEST_F(ClosedEventsTest, NobodyIsWelcomedBackWithAChampionWhoIsWithdrawnOrNotYetReleased) {
  const auto championAfterMonth = [&] {
    Ask("authenticate", json::Object({{"accessToken", player->accessToken}}));
    backend->GetServices().clock.Move(30 * 86400);
    Ask("authenticate", json::Object({{"accessToken", player->accessToken}}));
    return Ask("getPlayer")["player"]["reengagement"]["welcomeCharacter"]["characterId"].Text();
  };
  std::set<std::string> welcomed;
  for (const auto& [date, day] : {std::pair("availableUntil", "2026-01-01T00:00:00Z"),
                                  {"earlyAccessUntil", "2099-01-01T00:00:00Z"},
                                  {"", ""}}) {
    const std::string champion = championAfterMonth();
    EXPECT_TRUE(welcomed.insert(champion).second) << champion;
    if (*date)
      ChangeDocument("characters", [&](json::Value& characters) {
        json::Value card = characters[champion], info = card["metagame"];
        info.Set(date, day);
        card.Set("metagame", info);
        characters.Set(champion, card);
      });
  }
}

}  // namespace backend
