#include "devtools/screens/bag_simulation.h"

#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "metagame/model/rewards/bag_prize.h"

using namespace devtools;

namespace {

struct BagSimulationTest : core::EngineTest {
  std::vector<std::string> opened, leagues;
  int32_t players = 0;
  BagSimulation::Dependencies around{{"Tour1", "Tour2", "Tour3"},
                                     {"rookie", "master"},
                                     [this](MetagameCheatsClient::Bag, const std::string& tour) {
                                       opened.push_back(tour);
                                       metagame::MetagameBagPrize prize;
                                       // A fixed prize makes each total a plain multiple of the
                                       // number of bags.
                                       prize.BaseSoftCurrency = 100;
                                       return core::Task<metagame::MetagameBagPrize>::Completed(prize);
                                     },
                                     [this](const std::string& league) {
                                       leagues.push_back(league);
                                       return core::Task<>::Completed();
                                     },
                                     [this]() -> core::Task<> {
                                       // Only the first creation fails. The co_return makes this a
                                       // coroutine, so the exception ends up in the returned task
                                       // instead of leaving the call.
                                       if (++players == 1) throw core::InvalidOperation("nobody answers");
                                       co_return;
                                     }};
};

TEST_F(BagSimulationTest, ReadsOneNumberForAllOrOneForEach) {
  // With fewer numbers than stages, the third stage gets 3 again.
  EXPECT_EQ(BagSimulation::ReadPerStage("3 4", 3), (std::vector{3, 4, 3}));
  // Empty text, text without a number, more numbers than stages and negative numbers are refused.
  for (const char* wrong : {"", "x", "1 2 3 4", "-1"})
    EXPECT_THROW(BagSimulation::ReadPerStage(wrong, 3), core::Argument) << wrong;
}

TEST_F(BagSimulationTest, AddsUpWhatEachDayGives) {
  const logging::Capture log;
  const core::Task<json::Value> run = BagSimulation::Run({.NumberOfPlayers = 2,
                                                          .DaysInTour = {3, 4, 3},
                                                          .WeeksPerLeague = {1, 1},
                                                          .FreeBagsPerDay = 1,
                                                          .MatchBagsPerDay = 3,
                                                          .IsDetailed = true},
                                                         around);
  core::Frame::Step(0.1);
  const json::Value result = run.Get();
  ASSERT_EQ(result["players"].Size(), 2u);
  const json::Value player = result["players"][size_t(1)];
  // One entry per day: 3 + 4 + 3 = 10.
  EXPECT_EQ(player.Size(), 10u);
  // One free bag and three match bags at 100 each give 400 a day, 300 of it from matches.
  EXPECT_EQ(player["day9"]["gold"], json::Value(400));
  EXPECT_EQ(player["day0"]["gold-match"], json::Value(300));
  // Two players, four days in Tour2, four bags a day: 32. The player whose creation failed is
  // simulated all the same.
  EXPECT_EQ(std::ranges::count(opened, "Tour2"), 2 * 4 * 4);
  EXPECT_EQ(players, 2);
  EXPECT_TRUE(log.Contains("Error on creating player"));
  // Ten days pass the end of the first week once.
  EXPECT_EQ(leagues, (std::vector<std::string>{"master", "master"}));  // one change of league per player
}

TEST_F(BagSimulationTest, GivesUpOnBagsThatNobodyOpens) {
  logging::Capture capture;
  around.Open = [cheats = MetagameCheatsClient()](auto bag, const auto& tour) {
    return cheats.OpenImmediateChest(bag, tour);
  };
  // Two bags that never open must not hold up the run forever: it is still waiting after 10
  // seconds and has ended after 20, with an empty entry for the player.
  const core::Task<json::Value> run = BagSimulation::Run({.DaysInTour = {1}, .FreeBagsPerDay = 2}, around);
  core::Frame::Step(1, 10);
  EXPECT_FALSE(run.IsEnded());
  core::Frame::Step(1, 10);
  EXPECT_EQ(run.Get(), json::Object({{"players", json::Array({json::Object()})}}));
  EXPECT_TRUE(capture.Contains("Error on opening"));
}

}  // namespace
