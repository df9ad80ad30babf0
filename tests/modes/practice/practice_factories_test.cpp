/*
 * Checks the data that the practice factories produce: scripts of ball machine commands, and
 * layouts of ground targets. Scripts are written into a fresh context and summed up, so that the
 * number of commands and balls can be compared. Layouts are probed with points across the court,
 * counting how many targets of a type contain each point.
 */
#include <gtest/gtest.h>

#include "match/model/components/ball_machine_command_component.h"
#include "match/model/components/ball_machine_repetitions_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "modes/practice/ball_machine_commands_factory.h"
#include "modes/practice/ground_target_factory.h"

namespace modes {
namespace {

using match::GroundTargetParameters;
using match::GroundTargetType;

struct Script {
  std::vector<int32_t> orderIds;
  // Needs 64 bits, because an endless script holds a command with the largest int32 count, and
  // adding the other 110 balls would overflow 32 bits.
  int64_t balls = 0;
};
Script Write(BallMachineScript script) {
  match::Contexts contexts;
  BallMachineCommandsFactory(contexts.game, script).AddCommands();
  Script written;
  for (match::GameEntity& command : contexts.game.GetGroup(match::GameMatcher::BallMachineCommand)) {
    written.orderIds.push_back(command.ballMachineCommand().OrderId);
    written.balls += command.ballMachineRepetitions().Value;
  }
  return written;
}

TEST(BallMachineCommands, EndAfterPracticeAndLastForeverInDrills) {
  const Script practice = Write(BallMachineScript::Practice);
  EXPECT_EQ(practice.orderIds.size(), 12u);
  EXPECT_EQ(practice.balls, 214);
  const Script points = Write(BallMachineScript::PointsSequenced);
  // Asserted and not just expected, because calling back() on an empty list is undefined.
  ASSERT_EQ(points.orderIds.size(), 61u);
  EXPECT_EQ(points.orderIds.back(), 60);
  EXPECT_EQ(points.balls, 110 + int64_t{std::numeric_limits<int32_t>::max()});
  EXPECT_EQ(Write(BallMachineScript::BasicSwipePlayerTest).orderIds, std::vector{1});
  EXPECT_EQ(Write(BallMachineScript::MinigameControl).orderIds, std::vector{0});
}

// Counts the targets hit by a ball that lands there. The singles court is 8.23 m wide, and 11.89 m long up to
// the net.
int32_t CountHit(const GroundTargetFactory::Targets& targets, GroundTargetType type, float x, float y) {
  return static_cast<int32_t>(std::ranges::count_if(targets, [&](const GroundTargetParameters& target) {
    return target.Target == type && target.TargetAreaRect.Contains({(x - 0.5f) * 8.23f, y * 11.89f});
  }));
}

// Balls must not be lost in a gap or counted twice where targets overlap.
TEST(GroundTargets, CoverTheFarCourtOnce) {
  GroundTargetFactoryTargetHitPractice practice;
  GroundTargetFactorySequencedTargetHitPractice sequence;
  const auto layout = sequence.GenerateNextTarget();
  EXPECT_EQ(layout.size(), 23u);
  // These steps give 25 by 27 points.
  for (float x = 0.013f; x < 1; x += 0.041f)
    for (float y = 0.011f; y < 1; y += 0.037f) {
      EXPECT_EQ(CountHit(practice.GenerateTarget(0), GroundTargetType::Score, x, y), 1) << x << " " << y;
      EXPECT_EQ(CountHit(layout, GroundTargetType::Score, x, y), 1) << x << " " << y;
      for (int32_t index = 1; index < 6; ++index) {
        const auto quarters = sequence.GenerateTarget(index);
        // In these layouts a point may lie in a score target or in a trigger, but the two together
        // must cover it exactly once.
        EXPECT_EQ(CountHit(quarters, GroundTargetType::Score, x, y) +
                      CountHit(quarters, GroundTargetType::Trigger, x, y),
                  1)
            << index << " " << x << " " << y;
      }
    }
  // One layout was already drawn above, so these five calls finish a cycle of six, and the next
  // call must start again with the 23 targets.
  for (int i = 1; i < 6; ++i) sequence.GenerateNextTarget();
  EXPECT_EQ(sequence.GenerateNextTarget().size(), 23u);
}

TEST(GroundTargets, EverythingAroundTheCourtIsAMiss) {
  FullMissesGroundTargetFactory factory(FullMissesGroundTargetFactory::Court::Invisible);
  const auto targets = factory.GenerateTarget(0);
  // The first point lies 0.82 m outside the sideline. The last ones, with negative y, show that
  // the player's own half counts as out too.
  const std::pair<float, float> around[] = {{-0.1f, 0.5f}, {1.1f, 0.5f},  {-0.5f, 0.5f}, {1.5f, 0.5f},
                                            {0.5f, 1.5f},  {0.5f, -1.5f}, {0.5f, -0.5f}};
  for (const auto& [x, y] : around) {
    EXPECT_EQ(CountHit(targets, GroundTargetType::Out, x, y), 1) << x << " " << y;
    EXPECT_EQ(CountHit(targets, GroundTargetType::Score, x, y), 0) << x << " " << y;
  }
  EXPECT_EQ(CountHit(targets, GroundTargetType::Out, 0.5f, 0.5f), 0);
}

}  // namespace
}  // namespace modes
