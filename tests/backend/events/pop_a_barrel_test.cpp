#include "backend/events/pop_a_barrel.h"

#include <gtest/gtest.h>

#include "backend/events/minigames.h"
#include "backend/handlers/handlers.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "match/model/pop_a_barrel_match_data.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

class PopABarrelTest : public ::testing::Test {
 protected:
  PopABarrelTest() {
    std::filesystem::remove_all(_folder);
    services = std::make_unique<Services>(_folder, core::Folders::Content() / "metagame", "test");
    player = &services->players.Create().player;
    Wallet(*player).AddTrophies(100, *services);  // events begin with the second tour
  }
  Minigame Game() { return Minigame(*services, *player, "pop_a_barrel"); }
  int64_t Balance(const char* id) const { return Wallet::BalanceOf(*player, id); }
  std::string String() { return Inventory(*player, *services).ActiveDeck()->string; }
  static json::Value ReportOf(const json::Value& match, const char* result) {
    return json::Object({{"matchId", match["matchId"]}, {"result", json::Parse(result)}});
  }

  const std::filesystem::path _folder = core::Folders::Data() / "pop_a_barrel_test";
  std::unique_ptr<Services> services;
  Player* player = nullptr;
};

TEST_F(PopABarrelTest, PlayersGetWhatBarrelsHoldExceptWhatBombsTake) {
  const json::Value match = Game().Start()["matchData"];
  const auto record = match::PopABarrelMatchData::Read(match);
  EXPECT_EQ(record.CalculateTotalGameTime(), 90);
  EXPECT_EQ(record.GameplayIntervals.at(1)->BarrelConfigurations.size(), 5);
  EXPECT_LT(record.Metadata.CurrentStamina, 0);  // negative: the player's own stamina counts
  EXPECT_EQ(Balance("pop_a_barrel"), 2);

  services->clock.Move(92);
  const int64_t coins = Balance("softCurrency"), gems = Balance("hardCurrency");
  const json::Value report = ReportOf(match, R"({"successfulBarrelHits": 10, "successfulBombs": 2,
      "poppedBarrels": ["coins", "gems", "coins", "strings"], "missedRewardsInBarrelTrack": [-1, 1, 2]})");
  for (int answer = 0; answer < 2; ++answer) {  // repeated, as the first answer may have been lost
    const json::Value finished = Game().Finish(report)["finishedMatch"];
    EXPECT_EQ(finished["matchXP"].Int(), 10 * 2 + 2 * 5 + 4 + 10 + 4 + 6);
    EXPECT_EQ(finished["matchRewards"].Size(), 3);
    EXPECT_EQ(Balance("softCurrency"), coins + 15);  // 20, halved by a bomb, then 20 more, halved again
    EXPECT_EQ(Balance("hardCurrency"), gems + 1);    // bombs don't take gems
  }
  EXPECT_EQ(Game().Rejoin()["finishedMatch"]["matchXP"].Int(), 54);
}

TEST_F(PopABarrelTest, ForgedResultsBringNothing) {
  const json::Value match = Game().Start()["matchData"];
  services->clock.Move(30);
  const json::Value before = player->data["balances"];
  for (const char* result : {
           R"({"successfulBarrelHits": 500})",
           R"({"successfulBarrelHits": 22})",
           R"({"successfulBarrelHits": -400, "successfulBombs": 401})",
           R"({"successfulBarrelHits": 2, "poppedBarrels": ["gems"]})",
           R"({"successfulBarrelHits": 9, "poppedBarrels": ["diamonds"]})",
           R"({"successfulBarrelHits": "many", "poppedBarrels": 7})",
           R"({"successfulBombs": 13})",
       })
    EXPECT_THROW(Game().Finish(ReportOf(match, result)), Refusal) << result;
  EXPECT_EQ(player->data["balances"], before);
}

// Games ignore whole minutes and fractions of a second in the time after which the next barrel comes.
TEST_F(PopABarrelTest, NobodyBreaksMoreBarrelsThanCome) {
  json::Value rules = services->documents.Content("minigames")["pop_a_barrel"], described = rules["match"];
  for (const auto& [respawnTime, most] : {std::pair("10s", 4), {"70.9s", 4}, {"29s", 2}, {"60s", 21}}) {
    json::Value barrel = described["barrels"][0];
    barrel.Set("respawnTime", respawnTime);
    described.Set("barrels", json::Array({barrel}));
    described.Set("barrelPositions", json::Array({described["barrelPositions"][0]}));
    described.Set("intervals", json::Array({"30s"}));
    rules.Set("match", described);
    const auto breakBarrels = [&](int count) {
      json::Value popped = json::Array();
      for (int i = 0; i < count; ++i) popped.Add("coins");
      const json::Value result = json::Object({{"successfulBarrelHits", 21}, {"poppedBarrels", popped}});
      return PopABarrelOutcome::Of(PopABarrelMatch(rules), result, 40).Loot.at(0).Amount;
    };
    EXPECT_EQ(breakBarrels(most), 20 * most) << respawnTime;
    EXPECT_THROW(breakBarrels(most + 1), Refusal) << respawnTime;
  }
}

TEST_F(PopABarrelTest, PlayersComeBackAndPayForAllThatTheyUsed) {
  constexpr const char* drink = "80bfff08-a660-4aca-9287-5eb0b7ad3f96";
  Wallet(*player).Grant(*services, json::Array({json::Object({{"id", drink}, {"quantity", 5}})}));
  const int32_t drinks = Inventory(*player, *services).boosters.at(drink).Quantity;
  const json::Value match = Game().Start()["matchData"];
  json::Value report = ReportOf(match, R"({"successfulBarrelHits": 3})");
  report.Set("gameTicks", 700);
  report.Set("metadata", json::Object({{"consumedBoosters", json::Object({{drink, 1}})}, {"level", 0}}));
  Game().Track(report);
  for (int visit = 0; visit < 2; ++visit) {
    const auto left = match::PopABarrelMatchData::Read(Game().Rejoin()["matchData"]);
    EXPECT_EQ(left.GameTicks, 700);
    EXPECT_EQ(left.Result.SuccessfulBarrelHits, 3);
    EXPECT_EQ(left.Metadata.EquippedString, String());
    EXPECT_EQ(left.Metadata.ConsumedBoosters.at(drink), 1);
  }
  EXPECT_THROW(Game().Track(json::Object({{"metadata", json::Object({{"shotIndex", "x"}})}})), Refusal);
  services->clock.Move(92);
  Game().Finish(report);
  EXPECT_EQ(Inventory(*player, *services).boosters.at(drink).Quantity, drinks - 2);
}

TEST_F(PopABarrelTest, AGoldenClockProlongsAMatchOnce) {
  Wallet(*player).Add("hardCurrency", 100);
  EXPECT_THROW(Game().Continue(1), Refusal);
  const json::Value first = Game().Start()["matchData"];
  Game().Finish(ReportOf(first, "{}"));
  EXPECT_THROW(Game().Continue(3), Refusal);
  const int64_t gems = Balance("hardCurrency"), tickets = Balance("pop_a_barrel");
  const json::Value match = Game().Continue(2)["matchData"];
  const auto record = match::PopABarrelMatchData::Read(match);
  EXPECT_EQ(record.CalculateTotalGameTime(), 120);
  EXPECT_TRUE(record.GoldenClockMatch && !record.ShouldOfferGoldenClock);
  EXPECT_EQ(Balance("hardCurrency"), gems - 35);
  EXPECT_EQ(Balance("pop_a_barrel"), tickets);
  Game().Finish(ReportOf(match, "{}"));
  EXPECT_THROW(Game().Continue(1), Refusal);
}

TEST_F(PopABarrelTest, AGoldenClockCostsWhatItsMatchHasShown) {
  for (const auto& [prices, cost] : {std::pair(R"({"singleClockOption": {"entryCostHardCurrency": 7,
           "matchTimeSeconds": 60}, "manyClocksOption": {"entryCostHardCurrency": 9, "matchTimeSeconds": 90}})",
                                               7),
                                     // Earlier versions stored no prices, so the documents' apply.
                                     {"null", 20}}) {
    Wallet(*player).Add("hardCurrency", 100 - Balance("hardCurrency"));
    const json::Value first = Game().Start()["matchData"];
    Game().Finish(ReportOf(first, "{}"));
    json::Value states = player->data["minigames"], state = states["pop_a_barrel"],
                finished = state["finished"];
    EXPECT_EQ(finished["goldenClockOptions"]["singleClockOption"]["entryCostHardCurrency"], 20);
    finished.Set("goldenClockOptions", json::Parse(prices));
    state.Set("finished", finished);
    states.Set("pop_a_barrel", state);
    player->data.Set("minigames", states);
    const json::Value longer = Game().Continue(1)["matchData"];
    Game().Finish(ReportOf(longer, "{}"));
    EXPECT_EQ(Balance("hardCurrency"), 100 - cost);
  }
}

TEST_F(PopABarrelTest, EachDayFillsTheTicketsUpToThree) {
  const auto tickets = [&] {
    Minigame::Join(*services, *player, /*isLoading=*/true);
    return std::pair(Balance("pop_a_barrel"), Balance("free_kick"));
  };
  EXPECT_EQ(tickets(), std::pair(int64_t(3), int64_t(3)));
  Game().Start();
  Wallet(*player).Add("free_kick", 4);
  EXPECT_EQ(tickets(), std::pair(int64_t(2), int64_t(7)));
  services->clock.Move(86400);
  EXPECT_EQ(tickets(), std::pair(int64_t(3), int64_t(7)));
}

TEST_F(PopABarrelTest, MilestonesThatNobodyClaimedAreGivenWhenTheEventEnds) {
  Game();
  json::Value states = player->data["minigames"], state = states["pop_a_barrel"];
  state.Set("points", 460);
  state.Set("claimed", 100);
  states.Set("pop_a_barrel", state);
  player->data.Set("minigames", states);
  const int64_t coins = Balance("softCurrency"), gems = Balance("hardCurrency");
  std::string told;  // routes that were pushed to the player's open game
  services->push = [&](const auto&, const std::string& route, const auto&) { told += route; };
  services->clock.Move(7 * 86400);
  // Games ask for tokens as the week begins, before anything else.
  Routes routes;
  AddEventHandler(routes, *services);
  Session session;
  (*routes.Find("metagame.playerTokensHandler.getPlayerTokens"))(
      {session, player, Parameters(json::Object())});
  for (int start = 0; start < 2; ++start) {
    EXPECT_EQ(Game().Template()["playerProgression"]["currentXP"], 0);
    EXPECT_EQ(told, "metagame.onLateMatchResult");
    EXPECT_EQ(Balance("softCurrency"), coins);
    EXPECT_EQ(Balance("hardCurrency"), gems + 5);
  }
}

TEST_F(PopABarrelTest, StartingAgainGoesOnWithTheMatchThatWasPaidFor) {
  constexpr const char* drink = "80bfff08-a660-4aca-9287-5eb0b7ad3f96";
  Wallet(*player).Grant(*services, json::Array({json::Object({{"id", drink}, {"quantity", 5}})}));
  const int32_t drinks = Inventory(*player, *services).boosters.at(drink).Quantity;
  const json::Value match = Game().Start()["matchData"];
  json::Value report = ReportOf(match, R"({"successfulBarrelHits": 3})");
  report.Set("metadata", json::Object({{"consumedBoosters", json::Object({{drink, 1}})}}));
  Game().Track(report);
  for (int device = 0; device < 2; ++device) {
    const json::Value again = Game().Start()["matchData"];
    EXPECT_EQ(again["matchId"], match["matchId"]);
    EXPECT_EQ(again["result"]["successfulBarrelHits"], 3);
    EXPECT_FALSE(again["metadata"].Contains("consumedBoosters"));
  }
  EXPECT_EQ(Balance("pop_a_barrel"), 2);
  services->clock.Move(92);
  Game().Finish(report);
  EXPECT_EQ(Inventory(*player, *services).boosters.at(drink).Quantity, drinks - 2);

  const json::Value next = Game().Start()["matchData"];
  services->clock.Move(3601);
  EXPECT_NE(Game().Start()["matchData"]["matchId"], next["matchId"]);
}

TEST_F(PopABarrelTest, BarrelsHoldWildcardsInPlaceOfAnUnlimitedString) {
  for (const bool isUnlimited : {true, false}) {
    const auto settings =
        std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->documents.Configuration());
    configuration::RemoteConfiguration remote = settings->RemoteConfiguration();
    remote.UnlimitedNylonStringsConfiguration.Enabled = isUnlimited;
    settings->UpdateRemoteConfiguration(std::move(remote));
    const json::Value match = Game().Start()["matchData"];
    services->clock.Move(92);
    const json::Value finished =
        Game().Finish(ReportOf(match, R"({"successfulBarrelHits": 10, "poppedBarrels": ["strings"]})"));
    EXPECT_EQ(finished["finishedMatch"]["matchRewards"][0]["id"],
              json::Value(isUnlimited ? metagame::MetagameBoostersConfig::kWildcardStringId
                                      : std::string_view(metagame::ItemConfigCollection::ROOKIE_STRING_ID)));
  }
}

}  // namespace backend
