/*
 * Checks the order in which a ball machine walks through its configured shot positions.
 */
#include "match/model/components/minigame_ball_machine_control_component.h"

#include <gtest/gtest.h>

namespace match {
namespace {

// The getter advances the index on each call. Both ends are played twice when the direction turns:
// 0, 1, 2, then 2, 1, 0, then 0 again.
TEST(MinigameBallMachineControl, SweepsOverItsPositionsAndBack) {
  MinigameBallMachineControlComponent control;
  control.BallMachineShotPositions = {{0, 5}, {1, 5}, {2, 5}};
  control.IncreaseControlIndex = true;
  std::vector<float> shots;
  for (int i = 0; i < 9; ++i) shots.push_back(control.GetControlShotPosition().x);
  EXPECT_EQ(shots, (std::vector<float>{0, 1, 2, 2, 1, 0, 0, 1, 2}));

  control = {};
  // The second coordinate of a position becomes z, and the height is 0.
  control.BallMachineShotPositions = {{3, 4}};
  for (int i = 0; i < 3; ++i) EXPECT_EQ(control.GetControlShotPosition(), (core::Vector3{3, 0, 4}));
}

}  // namespace
}  // namespace match
