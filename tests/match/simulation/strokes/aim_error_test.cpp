/*
 * Checks the random error that is added to the point a player aims at. The plain strategy draws a
 * distance and an angle from its arguments alone; the intersecting one also knows an inbounds
 * rectangle and, depending on its mode, brings a draw back into it. The statistical tests vary
 * only the last argument, the tick, so their draws are the same in every run and the limits can be
 * tight. The last test covers the approximated normal distribution in AimUtil.
 */
#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/strokes/aim_util.h"
#include "match/simulation/strokes/polar_gaussian_error_stroke_intersection_strategy.h"

using namespace match;
using core::Vector3;
using Intersecting = PolarGaussianErrorStrokeIntersectionStrategy;

namespace {

class AimError : public ::testing::Test {
 protected:
  // Members are initialised in the order of their declaration, so config has to stay above the
  // strategies, which are built from its parts.
  const GameplayConfig config{
      GameplayContent::Load("content/gameplay",
                            std::make_shared<configuration::ReleaseRuntimeConfiguration>()),
      GameplayRemoteConfig(),
      TerrainType::Hard,
      {}};
  const PolarGaussianErrorStrokeStrategy plain{config.Parameters, *config.TrajectoryMath,
                                               *config.WorldConstants};
  Intersecting secondTry = Make(Intersecting::IntersectionMode::SecondTry);
  Intersecting always = Make(Intersecting::IntersectionMode::AlwaysIntersect);

  const Vector3 stroke{1, 1, -10}, aim{3, 0, 8};

  Intersecting Make(Intersecting::IntersectionMode mode) const {
    return Intersecting(config.Parameters, *config.TrajectoryMath, *config.WorldConstants, mode);
  }
};

}  // namespace

TEST_F(AimError, DependsOnNothingButItsArguments) {
  const auto first = plain.InitialVelocity(60, stroke, aim, 1, 5, 9);
  const auto again = plain.InitialVelocity(60, stroke, aim, 1, 5, 9);
  // Comparing the bytes is stricter than ==, which would accept 0 and −0 as equal.
  EXPECT_EQ(std::memcmp(&first.TargetPosition, &again.TargetPosition, sizeof(Vector3)), 0);
  EXPECT_EQ(std::memcmp(&first.StrokeVelocity, &again.StrokeVelocity, sizeof(Vector3)), 0);
  EXPECT_NE(first.TargetPosition, plain.InitialVelocity(60, stroke, aim, 1, 5, 10).TargetPosition);
  // Even without a rectangle, the second strategy draws another error from the same arguments.
  EXPECT_NE(first.TargetPosition, secondTry.InitialVelocity(60, stroke, aim, 1, 5, 9).TargetPosition);
}

TEST_F(AimError, StaysWithinTwoDeviationsAndFollowsScoreAndSwipe) {
  const float deviation = config.Parameters.RadialErrorByScore(60);
  float sum = 0, largest = 0;
  Vector3 mean;
  constexpr int32_t kDraws = 2000;
  for (int32_t tick = 0; tick < kDraws; ++tick) {
    const auto drawn = plain.InitialVelocity(60, stroke, aim, 1, 77, tick);
    const Vector3 error = drawn.TargetPosition - aim;
    EXPECT_NEAR(error.Magnitude(), drawn.RandomPolar.RadialError, 1e-4f);
    sum += error.Magnitude() / deviation;
    largest = std::max(largest, error.Magnitude() / deviation);
    mean += error / kDraws;
  }
  // No draw may exceed two deviations, and one above 1.9 shows that the range is really used. The
  // small mean vector shows that the errors point in all directions and don't shift the aim.
  EXPECT_LE(largest, 2.0001f);
  EXPECT_GT(largest, 1.9f);
  EXPECT_NEAR(sum / kDraws, 1, 0.1f);
  EXPECT_LT(mean.Magnitude(), 0.1f);

  const auto slow = plain.InitialVelocityDependOnStrokeSpeed(60, 0.75f, stroke, aim, 1, 5, 9);
  const auto fast = plain.InitialVelocityDependOnStrokeSpeed(60, 1, stroke, aim, 1, 5, 9);
  // Both calls make the same draw, so only the scale differs: speed 1 instead of 0.75 widens the
  // error by half.
  EXPECT_NEAR(fast.RandomPolar.RadialError, slow.RandomPolar.RadialError * 1.5f, 1e-4f);
}

TEST_F(AimError, AngleIsPositiveToTheRightOfTheStriker) {
  for (const float side : {-1.f, 1.f})
    for (int32_t tick = 0; tick < 20; ++tick) {
      const Vector3 target{0, 0, -8 * side};
      const auto drawn = plain.InitialVelocity(60, {0, 1, 10 * side}, target, 1, 5, tick);
      const Vector3 error = drawn.TargetPosition - target;
      // A striker at negative z looks towards positive z and has positive x on the right; from the
      // other end it is negative x. Multiplying by side covers both ends.
      EXPECT_EQ(drawn.RandomPolar.SignedAngleFromForwardDirection > 0, error.x * side < 0);
    }
}

TEST_F(AimError, BotsNeverMissTheirAreaWhenTheErrorReachesIt) {
  // The rectangle is given as corner and size: x from −4.115 to 4.115, depth from 0 to 11.89.
  const core::Rect inbounds{-4.115f, 0, 8.23f, 11.89f};
  always.SetInboundsRect(inbounds);
  secondTry.SetInboundsRect(inbounds);
  int32_t moved = 0;
  for (const Vector3 target : {Vector3{3.5f, 0, 11}, Vector3{4.5f, 0, 12}, Vector3{0, 0, 6}})
    for (int32_t tick = 0; tick < 500; ++tick) {
      const Vector3 free = secondTry.InitialVelocity(20, stroke, target, 1, 5, tick).TargetPosition;
      const Vector3 kept = always.InitialVelocity(20, stroke, target, 1, 5, tick).TargetPosition;
      EXPECT_TRUE(inbounds.Contains({kept.x, kept.z})) << core::ToString(kept);
      EXPECT_LE(core::Distance(kept, target), 2 * config.Parameters.RadialErrorByScore(20) + 1e-3f);
      // A draw that is already inside must stay exactly as it was; only the others are moved, and
      // even then by no more than the two deviations checked above.
      if (inbounds.Contains({free.x, free.z}))
        EXPECT_EQ(kept, free);
      else
        ++moved;
    }
  // Without enough draws outside, the test would pass without having tried the correction.
  EXPECT_GT(moved, 100);

  // If the area is out of reach, or there is none, the drawn error stays.
  const Vector3 far{0, 0, 30};
  EXPECT_EQ(always.InitialVelocity(20, stroke, far, 1, 5, 1).TargetPosition,
            secondTry.InitialVelocity(20, stroke, far, 1, 5, 1).TargetPosition);
}

TEST(AimUtil, ApproximatesTheNormalDistribution) {
  // Passing 2x with a deviation of 2 must give the standard normal distribution at x, which is
  // erfc(−x / √2) / 2.
  for (const float x : {-2.f, -0.5f, 0.f, 0.3f, 1.7f})
    EXPECT_NEAR(AimUtil::CDF(2, 2 * x), 0.5f * std::erfc(-x / std::sqrt(2.f)), 1e-5f) << x;
  // GetXForCDF is only an approximate inverse, so the way back may miss 0.8 by about 0.01. With 0
  // as its last argument it returns 0, the middle of the distribution.
  EXPECT_NEAR(AimUtil::CDF(2, AimUtil::GetXForCDF(2, 0.8f, 50)), 0.8f, 0.0101f);
  EXPECT_EQ(AimUtil::GetXForCDF(2, 0.8f, 0), 0);
}
