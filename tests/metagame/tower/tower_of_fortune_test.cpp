#include "engine/core/delay.h"
#include "engine/core/engine_test.h"
#include "engine/core/numbers.h"
#include "metagame/tower/tower_of_fortune_provider.h"

namespace metagame {
namespace {

using Kind = TowerOfFortuneFloorKind;

class TowerOfFortuneTest : public core::EngineTest {
 protected:
  using Reward = TowerOfFortuneReward;
  static constexpr int64_t kNow = 1'900'000'000;

  TowerOfFortuneTest() {
    state = json::Parse(R"({"playerStatus": {"instanceId": "tower-9", "playthroughId": "run", "towerLevel": 2,
        "entriesCount": 2, "continuesUsed": 0, "gameState": "Playing", "finishedAt": "1970-01-01T00:00:00Z",
        "floorFirstTryUsed": false, "entryIntervalStartTime": "2030-03-17T17:00:00Z",
        "nextEntryIntervalResetTime": "2030-03-18T00:00:00", "rewards": {"softCurrency": 20}},
      "instance": {"id": "tower-9", "startDate": "2030-03-11T00:00:00Z", "endDate": "2030-03-18T00:00:00Z",
        "numberOfFloors": 5, "specialFloors": {"Lucky": [2, 4, 5], "SuperLucky": [5]},
        "entryCosts": [{"type": "free", "amount": 0}, {"type": "free", "amount": 0},
                       {"type": "hardCurrency", "amount": 50}],
        "continueCosts": [{"type": "hardCurrency", "amount": 10}, {"type": "hardCurrency", "amount": 20}],
        "maximumAdsContinuesPerSession": 0, "maximumContinuesToEnableAdsContinue": 0},
      "metadata": {"sessionMaximumDuration": 3600000000000}})");
  }

  void Refresh() {
    provider.Update(false).Forget();
    core::Frame::Step(0.01);
  }
  void SetState(std::string_view gameState) {
    json::Value status = state["playerStatus"];
    status.Set("gameState", gameState);
    state.Set("playerStatus", status);
    Refresh();
  }
  core::Task<json::Value> Answer(const std::string& route, const json::Value& parameters) {
    const std::string method = route.substr(route.rfind('.') + 1);
    log += method + (method == "finishTowerOfFortune" ? json::Write(parameters) : "") + "@" +
           std::to_string(core::TruncToInt32(static_cast<float>(time))) + " ";
    if (method == failing) {
      co_await core::RealDelay(0);
      throw TowerOfFortuneRequestError(code, "no luck");
    }
    if (method == "getPlayerTowerOfFortune") co_return state;
    co_return answer;
  }
  void Wait(double seconds) {
    for (const double end = time + seconds; time < end; time += 0.05) core::Frame::Step(0.05);
  }

  std::string log, failing, code;
  json::Value state, answer;
  double time = 0;
  TowerOfFortuneProvider provider{
      {.Request = [this](const auto& route, const auto& parameters) { return Answer(route, parameters); },
       .LuckyCanMachineRetryLimitExceeded = [this](auto, auto code,
                                                   auto) { log += "gave up: " + std::string(code) + " "; },
       .RestartGame = [this] { log += "restart"; },
       .MaximumNumberOfRetries = [] { return 3; }}};
  TowerOfFortuneProvider::Charger charger = [this](const ChargerCurrency& cost) {
    log += "pay " + std::to_string(cost.Amount) + " ";
    return core::Task<ChargerPaymentResponse>::Completed({.Success = cost.Amount < 50});
  };
  TowerOfFortuneProvider::Rewarder rewarder = [this](const auto& prizes, const json::Value& told) {
    log += "granted ";
    for (const auto& [id, amount] : prizes) log += id + " " + std::to_string(amount) + " ";
    if (told == answer) log += "as answered ";
  };
};

TEST_F(TowerOfFortuneTest, TriesAgainMoreAndMoreSlowlyThenRestarts) {
  failing = "chooseCard";
  const auto chosen = provider.ChooseCard();
  Wait(9);
  // The pauses last 1 to 1.5 s, 2 to 2.5 s and 4 to 4.5 s.
  EXPECT_TRUE(chosen.HasFailed());
  const bool inTime = std::ranges::any_of(
      std::initializer_list<std::string_view>{"3 chooseCard@7 ", "3 chooseCard@8 ", "4 chooseCard@7 ",
                                              "4 chooseCard@8 "},
      [&](std::string_view later) {
        return log.starts_with("chooseCard@0 chooseCard@1 chooseCard@" + std::string(later));
      });
  EXPECT_TRUE(inTime) << log;
  EXPECT_TRUE(log.ends_with("gave up:  restart")) << log;

  log.clear();
  code = "DOZ-404";
  provider.ChooseCard().Ended().Forget();
  Wait(0.1);
  EXPECT_TRUE(log.starts_with("chooseCard@") && log.ends_with(" gave up: DOZ-404 restart")) << log;

  log.clear();
  failing = "getPlayerTowerOfFortune";
  const auto updated = provider.Update(false);
  Wait(0.1);
  EXPECT_TRUE(updated.HasFailed());
  EXPECT_EQ(log.find("restart"), std::string::npos);
}

TEST_F(TowerOfFortuneTest, NothingOvertakesARequestThatIsTriedAgain) {
  SetState("1");  // the state "Continue", as a number
  log.clear();
  failing = "continuePlaying";
  const auto continued = provider.ContinuePlaying(charger, kNow);
  EXPECT_EQ(continued.Get().Status, ContinueTowerOfFortuneStatus::TowerOfFortuneContinuedWithSuccess);
  EXPECT_TRUE(provider.IsOnPlayingState());
  answer =
      json::Parse(R"({"rewards": [{"id": "gem", "amount": 1, "valueFallback": 0, "useFallback": false}]})");
  const auto chosen = provider.ChooseCard();
  EXPECT_EQ(log, "pay 10 continuePlaying@0 ");
  failing.clear();
  Wait(2);
  EXPECT_EQ(log, "pay 10 continuePlaying@0 continuePlaying@1 chooseCard@1 ");
  EXPECT_EQ(chosen.Get().size(), 1u);
}

TEST_F(TowerOfFortuneTest, PlaysARun) {
  EXPECT_EQ(provider.StartTowerOfFortune(charger, kNow).Get().Status,
            StartTowerOfFortuneStatus::NoActiveInstance);
  Refresh();
  EXPECT_EQ(provider.StartTowerOfFortune(charger, kNow).Get().Status,
            StartTowerOfFortuneStatus::CannotEnterPlayState);
  SetState("Finished");
  EXPECT_EQ(provider.StartTowerOfFortune(charger, kNow).Get().Status,
            StartTowerOfFortuneStatus::CannotPayEntryCost);
  SetState("Playing");

  log.clear();
  answer =
      json::Parse(R"({"rewards": [{"id": "skin", "amount": 1, "valueFallback": 30, "useFallback": true}]})");
  EXPECT_EQ(provider.ChooseCard().Get().front().Id, "skin");
  EXPECT_EQ(provider.GetCurrentFloor().DisplayFloorNumber, 3);
  answer =
      json::Parse(R"({"rewards": [{"id": "bomb", "amount": 0, "valueFallback": 0, "useFallback": false}]})");
  provider.ChooseCard().Forget();
  EXPECT_TRUE(provider.IsOnContinueState() && provider.IsFloorFirstTryUsed());
  EXPECT_EQ(provider.GetCurrentFloor().DisplayFloorNumber, 3);
  EXPECT_EQ(provider.ContinuePlayingWithAds(kNow),
            ContinueTowerOfFortuneStatus::TowerOfFortuneContinuedWithSuccess);
  provider.ChooseCard().Forget();
  EXPECT_EQ(provider.ContinuePlayingWithAds(kNow), ContinueTowerOfFortuneStatus::CannotContinueWithAds);
  provider.ContinuePlaying(charger, kNow).Forget();
  EXPECT_EQ(log, "chooseCard@0 chooseCard@0 chooseCard@0 pay 20 continuePlaying@0 ");
}

TEST_F(TowerOfFortuneTest, GrantsPrizesOnce) {
  struct Case {
    std::string_view state;
    bool forceLose;
    std::string failing, expected;
  };
  const Case cases[] = {
      {"Playing", false, "", "granted softCurrency 20 as answered "},
      {"Playing", true, "", "granted as answered "},
      {"Continue", false, "", "granted as answered "},
      {"Playing", false, "finishTowerOfFortune", "granted softCurrency 20 restart"},
  };
  answer = json::Parse(R"({"boostersReward": []})");
  code = "DOZ-403";
  for (const Case& c : cases) {
    failing.clear();
    SetState(c.state);
    failing = c.failing;
    log.clear();
    provider.FinishTowerOfFortune(rewarder, c.forceLose).Forget();
    Wait(0.1);
    EXPECT_EQ(log.find(c.expected), log.rfind("granted")) << log;
    EXPECT_EQ(log.find("granted"), log.rfind("granted")) << log;
    EXPECT_NE(log.find("granted"), std::string::npos) << log;
  }
}

TEST_F(TowerOfFortuneTest, KnowsCostsAndFloors) {
  provider.SetMetadataValue("color", "red");
  EXPECT_TRUE(provider.GetMetadataValue("color").IsNull()) << "nothing has come yet";
  Refresh();
  provider.SetMetadataValue("color", "red");
  EXPECT_EQ(provider.GetMetadataValue("color").Text(), "red");
  EXPECT_EQ(provider.GetMetadataValue("size", 3).Int(), 3);
  EXPECT_EQ(provider.GetRemainingFreeEntries(kNow), 0);
  EXPECT_EQ(provider.GetPreviousEntryCost(kNow)->Amount, 0);
  SetState("Finished");
  EXPECT_EQ(provider.GetEntryCost(kNow)->Amount, 50);
  EXPECT_EQ(provider.GetRemainingFreeEntries(provider.GetNextEntryIntervalResetTime()), 2);

  const int64_t start = provider.GetEntryStartTime();
  EXPECT_FALSE(provider.CheckExceededSessionTimeLimit(start + 3599));
  EXPECT_TRUE(provider.CheckExceededSessionTimeLimit(start + 3601));
  EXPECT_EQ(provider.GetPlayerRemainingTickets(), 0);
  EXPECT_TRUE(provider.GetAnnouncedPrizes().empty() && provider.GetHeaderData().RewardIds.empty());
  EXPECT_EQ(provider.CalculateFirstJackpotLevel(), 2);
  EXPECT_EQ(provider.GetAdditionalJackpots(), 0);

  std::string kinds;
  for (const TowerOfFortuneFloor& floor : provider.GetFloors()) kinds += core::Name(floor.Kind)[0];
  EXPECT_EQ(kinds, "NNLNLS");
  EXPECT_EQ(provider.GetNextFloorOfKind(std::array{Kind::Lucky, Kind::SuperLucky})->DisplayFloorNumber, 4);

  // The tower has changed since, so the run is left over from the former one.
  json::Value instance = state["instance"];
  instance.Set("id", "tower-10");
  state.Set("instance", instance);
  SetState("a new state");
  EXPECT_TRUE(provider.CheckPendingRewards() && provider.CheckUnfinishedTowerOfFortune());

  instance.Set("specialFloors", json::Parse(R"({"Lucky": [6]})"));
  state.Set("instance", instance);
  EXPECT_TRUE(provider.Update(false).HasFailed());

  state = json::Object();
  Refresh();
  EXPECT_EQ(provider.GetCurrentFloor().DisplayFloorNumber, 1);
  EXPECT_FALSE(provider.HasStartedPlaying() || provider.CheckPendingRewards());
}

}  // namespace
}  // namespace metagame
