#include "backend/events/free_kick.h"

#include <gtest/gtest.h>

#include "backend/events/minigames.h"
#include "backend/refusal.h"
#include "backend/shop/store.h"
#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "metagame/model/items/metagame_boosters_config.h"

namespace backend {

class FreeKickTest : public ::testing::Test {
 protected:
  FreeKickTest() {
    std::filesystem::remove_all(_folder);
    services = std::make_unique<Services>(_folder, core::Folders::Content() / "metagame", "test");
    Join();
  }
  void Join() {  // a new player, who has just reached the second tour, where events begin
    player = &services->players.Create().player;
    Wallet(*player).AddTrophies(100, *services);
  }
  Minigame Game() { return Minigame(*services, *player, "free_kick"); }
  json::Value Pass() { return Game().DescribePass(); }
  std::string Instance() { return Pass()["instanceId"].Text(); }
  int64_t Coins() const { return Wallet::BalanceOf(*player, "softCurrency"); }
  json::Value Report(const char* result) {
    const json::Value match = Game().Start()["matchData"];
    return json::Object({{"matchId", match["matchId"]}, {"result", json::Parse(result)}});
  }
  // Plays matches with the highest possible number of goals.
  void Score(int matches) {
    for (int i = 0; i < matches; ++i) {
      Wallet(*player).Add("free_kick", 9);
      const json::Value report = Report(R"({"goals": 29})");
      services->clock.Move(20);
      Game().Finish(report);
    }
  }

  const std::filesystem::path _folder = core::Folders::Data() / "free_kick_test";
  std::unique_ptr<Services> services;
  Player* player = nullptr;
  static constexpr const char* kSku = "com.orvaneworks.courtfall.freekickpass";
};

TEST_F(FreeKickTest, AMatchCountsOnceAndNoMoreThanItsTargetsAreWorth) {
  const int64_t tickets = (Pass(), Wallet::BalanceOf(*player, "free_kick"));
  const json::Value report = Report(R"({"goals": 500, "scoreTracker": [{"outcome": "Goal", "score": 500}]})");
  EXPECT_EQ(Wallet::BalanceOf(*player, "free_kick"), tickets - 1);
  services->clock.Move(20);
  for (int answer = 0; answer < 2; ++answer) {  // repeated, as the first answer may have been lost
    const json::Value finished = Game().Finish(report)["finishedMatch"];
    EXPECT_EQ(finished["matchXP"], 29);
    EXPECT_EQ(finished["freeKickData"]["goals"], 29);
    EXPECT_EQ(Pass()["score"], 29);
  }
  EXPECT_EQ(Wallet::BalanceOf(*player, "free_kick"), tickets - 1);
  for (const char* result : {R"({"goals": "many"})", R"({"scoreTracker": 7})"}) {
    const json::Value senseless = Report(result);
    EXPECT_THROW(Game().Finish(senseless), Refusal) << result;
  }
  EXPECT_EQ(Pass()["score"], 29);
}

TEST_F(FreeKickTest, NoMoreBallsCountThanCanHaveFlown) {
  const struct {
    int seconds;
    int32_t goals;
  } matches[] = {{0, 2}, {6, 14}, {11, 29}};
  for (const auto& [seconds, goals] : matches) {
    Wallet(*player).Add("free_kick", 9);
    const json::Value report = Report(R"({"goals": 29})");
    services->clock.Move(seconds);
    EXPECT_EQ(Game().Finish(report)["finishedMatch"]["freeKickData"]["goals"], goals) << seconds;
  }
}

TEST_F(FreeKickTest, PlayersComeBackToWhatTheyReported) {
  json::Value report = Report(R"({"goals": 3, "scoreTracker": [{"outcome": "Goal", "score": 1},
      {"outcome": "TargetGoal", "score": 2}]})");
  report.Set("gameTicks", 640);
  Game().Track(report);
  const json::Value left = Game().Rejoin()["matchData"];
  EXPECT_EQ(left["gameTicks"], 640);
  EXPECT_EQ(left["result"]["scoreTracker"].Size(), 2);
  EXPECT_EQ(left["stages"].Size(), 10);
  EXPECT_FALSE(left["characterID"].Text().empty());
}

TEST_F(FreeKickTest, PrizesOfThePassComeInTheirOrderAndThoseOfThePaidLaneForMoney) {
  EXPECT_THROW(Game().ClaimPass(Instance(), false), Refusal);  // no prize is reached yet
  Score(1);
  const int64_t coins = Coins();
  Game().ClaimPass(Instance(), false);
  EXPECT_EQ(Coins(), coins + 100);
  EXPECT_EQ(Game().ClaimPass(Instance(), false).Size(), 1);
  EXPECT_THROW(Game().ClaimPass(Instance(), false), Refusal);  // the third prize needs more goals
  EXPECT_THROW(Game().ClaimPass(Instance(), true), Refusal);
  EXPECT_THROW(Game().UnlockPass("com.orvaneworks.courtfall.gems80", Instance()), Refusal);
  Game().UnlockPass(kSku, Instance());
  EXPECT_GT(Game().ClaimPass(Instance(), true).Size(), 0);
  EXPECT_THROW(Game().ClaimPass("another", true), Refusal);
  const json::Value milestones = Pass()["milestones"];
  EXPECT_EQ(milestones.Items()[1]["freeClaimed"], true);
  EXPECT_EQ(milestones.Items()[0]["paidClaimed"], true);
  EXPECT_EQ(milestones.Items()[1]["paidClaimed"], false);
  Score(9);
  for (int prize = 2; prize < 10; ++prize) Game().ClaimPass(Instance(), false);
  EXPECT_THROW(Game().ClaimPass(Instance(), false), Refusal);
}

// The player reaches three prizes of each lane, and claims only one.
TEST_F(FreeKickTest, UnclaimedPrizesAreGivenWhenTheEventEndsAndTheNextPassIsEmpty) {
  for (const bool isPaidFor : {false, true}) {
    Join();
    Score(2);
    if (isPaidFor) Game().UnlockPass(kSku, Instance());
    Game().ClaimPass(Instance(), false);
    const int64_t coins = Coins(), tickets = Wallet::BalanceOf(*player, "free_kick");
    const size_t bags = player->data["chests"]["pendingChests"].Size();
    const std::string first = Instance();
    services->clock.Move(7 * 86400);
    for (int start = 0; start < 2; ++start) {
      const json::Value next = Pass();
      EXPECT_NE(next["instanceId"].Text(), first);
      EXPECT_EQ(next["score"], 0);
      EXPECT_EQ(next["paidUnlocked"], false);
      EXPECT_EQ(Coins(), coins + 100);
      EXPECT_EQ(player->data["chests"]["pendingChests"].Size(), bags + (isPaidFor ? 3 : 0));
    }
    EXPECT_GE(Wallet::BalanceOf(*player, "free_kick"), tickets);
  }
}

TEST_F(FreeKickTest, APassConfirmedInTheFollowingWeekStillBringsItsPaidPrizes) {
  int told = 0, orders = 0;
  services->push = [&](const auto&, const std::string& route, const auto&) {
    told += route == "metagame.onLateMatchResult";
  };
  const auto bags = [&] { return player->data["chests"]["pendingChests"].Size(); };
  const struct {
    int matches, weeks;
    size_t prizes;
  } cases[] = {{2, 1, 3}, {0, 1, 0}, {2, 2, 0}};
  for (const auto& [matches, weeks, prizes] : cases) {
    SCOPED_TRACE(matches * 10 + weeks);
    Join();
    Score(matches);
    const std::string paidFor = Instance();
    for (int week = 0; week < weeks; ++week) {
      services->clock.Move(7 * 86400);
      Game();
    }
    const int64_t coins = Coins();
    const size_t before = bags();
    told = 0;
    const auto pay = [&] {
      const std::string transaction = std::to_string(++orders);
      Purchase(*services, *player)
          .ClaimOrder({transaction, kSku, paidFor, std::string(metagame::FreeKickPassDto::PackType), ""});
    };
    pay();
    EXPECT_EQ(bags(), before + prizes);
    EXPECT_EQ(Coins(), coins) << "the free prizes came at the week's end";
    EXPECT_EQ(told, prizes > 0);
    EXPECT_EQ(Pass()["paidUnlocked"], prizes == 0) << "nobody pays for nothing";
    pay();
    EXPECT_EQ(bags(), before + prizes);
    EXPECT_EQ(Pass()["paidUnlocked"], true);
  }
}

TEST_F(FreeKickTest, WildcardsOfThePassCanBeClaimed) {
  const auto content = _folder / "metagame";
  std::filesystem::copy(core::Folders::Content() / "metagame", content);
  std::string rules = core::ReadFile(content / "minigames.json").value();
  const std::string coins = R"("freeReward": [{"rewardKind": "coins", "amount": 100}])";
  ASSERT_NE(rules.find(coins), rules.npos);
  rules.replace(rules.find(coins), coins.size(),
                R"("freeReward": [{"rewardGroup": "wildcard_rare", "amount": 2}])");
  core::ReplaceFile(content / "minigames.json", rules);
  services = std::make_unique<Services>(_folder / "data", content, "test");
  Join();
  Score(1);
  const json::Value won = Game().ClaimPass(Instance(), false);
  EXPECT_EQ(won[0]["id"].Text(), metagame::MetagameBoostersConfig::kWildcardRareId);
}

}  // namespace backend
