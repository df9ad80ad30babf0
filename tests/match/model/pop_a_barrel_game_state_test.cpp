/*
 * Checks how the state of a running match turns into experience points and into the JSON reports.
 * A small match parsed from JSON serves as the base; the tests then set results, statistics and
 * validation data on the state by hand and compare what comes out. Points depend on both sides,
 * since the barrels popped are looked up in the templates of the match data.
 */
#include "match/model/pop_a_barrel_game_state.h"

#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/json.h"

namespace match {
namespace {

// The template ids "coins" and "gems" and their XP values are what the tests below calculate with,
// so changing them here changes the expected sums.
PopABarrelMatchData SomeMatch() {
  return PopABarrelMatchData::Read(json::Parse(R"({
      "matchId": "0a0b0c0d-0000-4000-8000-000000000001",
      "experiencePoints": {"successfulBarrelHitXP": 2, "successfulBombHitXP": 5},
      "gameplayIntervals": [{"duration": "30s", "barrelConfigurations": [{"barrelTemplateQueue": [
        {"templateId": "coins", "barrelBreakXP": 4}, {"templateId": "gems", "barrelBreakXP": 10}]}]}],
      "metadata": {"currentInterval": 7, "equippedString": "catgut", "currentStamina": 0.5}})"));
}

TEST(PopABarrelGameState, CountsOnFromWhatThePlayerBrought) {
  PopABarrelGameState state(SomeMatch(), 100, 5);
  EXPECT_EQ(state.CalculateMatchXp(), 100);
  state.Result.SuccessfulBarrelHits = 3;
  state.Result.SuccessfulBombs = 1;
  state.Result.PoppedBarrels = {"gems", "gems", "of another match"};
  // This makes 131: the 100 brought along, 6 for three barrel hits, 5 for the bomb and 20 for two
  // "gems" barrels. The unknown template id adds nothing and raises no error.
  EXPECT_EQ(state.CalculateMatchXp(), 100 + 3 * 2 + 5 + 2 * 10);
  EXPECT_THROW(PopABarrelGameState({}, 0, 0), core::Argument);
}

TEST(PopABarrelGameState, ReportsWhatTheBackEndReads) {
  PopABarrelGameState state(SomeMatch(), 0, 5);
  state.Ticks = 90;
  state.Level = 2;
  state.BallLaunch = {.BallLaunchInterval = 1, .IsBomb = true, .ShotQueueIndex = 4};
  state.Result.PoppedBarrels = {"coins"};
  state.Stats.BarrelsPerTemplate = {{"coins", 1}, {"gems", 2}};
  state.Metadata.SpawnedBarrels = {{.HitPoints = 100, .RespawnTick = -1}};
  // The first trajectory leaves the target and the broken barrel unset, and the report then omits
  // both keys instead of writing null. The second sets them, and of the broken barrel just the
  // interval and queue index are reported.
  state.Validation.Trajectories = {
      {.Trajectory = {{0.5f, -12}, {0, 1}}, .ReceivedBall = true, .ShotQueueIndex = 3},
      {.TargetCoordinates = PopABarrelCoordinate{1, 2},
       .BrokenBarrel = PopABarrelBrokenBarrel{0, 1, "coins", {1, 2}},
       .SuccessfulHit = true}};
  // The current interval is reported as 1 although the match data said 7, while the stamina of 0.5
  // is carried over from there. The shot index 4 comes from the ball launch. Statistics per
  // template are written as one text with no separator between the pairs, and empty ones as an
  // empty text.
  const json::Value expected = json::Parse(R"({
      "gameType": "pop_a_barrel",
      "result": {"poppedBarrels": ["coins"], "successfulBarrelHits": 0, "missedBalls": 0, "successfulBombs": 0,
        "missedBombs": 0, "missedRewardsInBarrelTrack": [], "brokenBarrelByBombCount": 0,
        "bombsOnOpponentCourt": 0, "bombsOnPlayerCourt": 0,
        "stats": {"barrelsPerPosition": "", "barrelsPerTemplate": "[\"coins\":1\"gems\":2]",
                  "barrelsPerTemplatePosition": ""}},
      "validation": {"trajectories": [
        {"successfulHit": false, "receivedBall": true, "interval": 0, "shotQueueIndex": 3,
         "trajectory": {"initialPosition": {"x": 0.5, "y": -12.0}, "initialVelocity": {"x": 0.0, "y": 1.0}}},
        {"successfulHit": true, "receivedBall": false, "interval": 0, "shotQueueIndex": 0,
         "trajectory": {"initialPosition": {"x": 0.0, "y": 0.0}, "initialVelocity": {"x": 0.0, "y": 0.0}},
         "targetCoordinates": {"x": 1.0, "y": 2.0},
         "brokenBarrel": {"spawnInterval": 0, "barrelQueueIndex": 1}}]},
      "metadata": {"level": 2, "consumedBoosters": {},
        "spawnedBarrels": [{"spawnInterval": 0, "hitPoints": 100, "queuePosition": 0, "respawnTick": -1}],
        "shotIndex": 4, "currentInterval": 1, "currentStamina": 0.5, "maximumStamina": 0.0,
        "startRoundStamina": 0.0},
      "gameTicks": 90})");
  EXPECT_EQ(json::Write(state.ProgressReport()), json::Write(expected));
  EXPECT_EQ(state.FinishReport()["matchId"].Text(), "0a0b0c0d-0000-4000-8000-000000000001");
}

}  // namespace
}  // namespace match
