/*
 * Checks how match data is read from JSON and how its intervals hand out bombs and barrels.
 * Reading turns durations such as "1m30s" into times and accepts a null validation as well as
 * intervals with most keys absent. The bomb queue and the barrel templates are cyclic: each
 * request returns the next entry and moves on, so the order of calls in the test matters.
 */
#include "match/model/pop_a_barrel_match_data.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/log.h"

namespace match {
namespace {

TEST(PopABarrelMatchData, BombsAndBarrelsComeInTheOrderOfTheBackEnd) {
  const auto match = PopABarrelMatchData::Read(json::Parse(R"({
      "matchId": "0a0b0c0d-0000-4000-8000-000000000001", "goldenClockMatch": true,
      "gameplayIntervals": [
        {"duration": "1m30s", "bombShotQueue": [true, false],
         "barrelConfigurations": [{"position": {"xPercentage": 0.5, "yPercentage": 0.25},
           "barrelTemplateQueue": [{"templateId": "wood", "hitPoints": 2, "respawnTime": "1.5s"},
                                   {"templateId": "gold", "rewards": {"rewardKind": "gems", "amount": 3}}]}],
         "ballMachineConfiguration": {"minimumLaunchIntervalSeconds": 0.625}},
        {"duration": "500ms"}],
      "result": {"poppedBarrels": ["wood"], "stats": {"barrelsPerTemplate": "wood:1"}},
      "metadata": {"spawnedBarrels": [{"hitPoints": 1, "respawnTick": 40}], "consumedBoosters": {"drink": 2}},
      "validation": null})"));
  EXPECT_EQ(match.CalculateTotalGameTime(), 90.5f);
  EXPECT_EQ(match.Result.Stats.BarrelsPerTemplate, "wood:1");
  EXPECT_EQ(match.Metadata.SpawnedBarrels.at(0).RespawnTick, 40);

  PopABarrelGameplayInterval& interval = *match.GameplayIntervals[0];
  using Shot = std::pair<bool, int32_t>;
  // The queue has two entries, so the third request wraps round to index 0. Each result pairs the
  // bomb flag with its index in the queue.
  for (const Shot& shot : {Shot{true, 0}, Shot{false, 1}, Shot{true, 0}})
    EXPECT_EQ(interval.GetIsNextShotBomb(), shot);
  interval.SetBombShotQueuePosition(1);
  EXPECT_EQ(interval.GetIsNextShotBomb(), Shot(false, 1));
  EXPECT_EQ(interval.BallMachineConfiguration.ConvertLaunchIntervalToTicks(0.25f), 2);  // 2.5 rounds to even

  PopABarrelBarrelConfiguration& place = interval.BarrelConfigurations[0];
  EXPECT_EQ(place.Position.ToString(), "0.5|0.25");
  // Three successive calls give wood, gold and wood again, so each line looks at a different
  // template.
  EXPECT_EQ(place.GetNextBarrelTemplate().first.RespawnTime, std::chrono::milliseconds(1500));
  EXPECT_EQ(place.GetNextBarrelTemplate().first.Rewards.Amount, 3);
  EXPECT_EQ(place.GetNextBarrelTemplate().first.TemplateId, "wood");

  const logging::Capture log;
  // An interval without a bomb queue answers with no bomb and index 0, and logs a message instead
  // of failing.
  EXPECT_EQ(match.GameplayIntervals[1]->GetIsNextShotBomb(), Shot());
  EXPECT_TRUE(log.Contains("bomb shot queue"));
}

}  // namespace
}  // namespace match
