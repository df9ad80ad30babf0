#include "match/simulation/receive/freeze_util.h"

#include "match/simulation/receive/reception_world.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::testing {
namespace {

using core::Vector3;

TEST(FreezeUtil, ReachIsACylinderUnderHalfASphere) {
  const Vector3 center{1, 1.35f, 10};
  const std::pair<Vector3, bool> cases[] = {
      {{3, 1.35f, 10}, true}, {{3.01f, 1.35f, 10}, false}, {{3, 0, 10}, true},     {{3, 1.5f, 10}, false},
      {{1, 3.3f, 10}, true},  {{1, -0.1f, 10}, false},     {{1, 1, -10.f}, false}, {{1, 1, 0}, false}};
  for (const auto& [ball, inside] : cases)
    EXPECT_EQ(FreezeUtil::InsideSemiCapsule(2, ball, center), inside) << core::ToString(ball);
}

class PassingBall : public ::testing::Test {
 protected:
  ReceptionWorld world;
  GameEntity& ball = world.Forehand();
  GameEntity& player = world.AddReceiver({-1.3f, 0, 12});
  const ITrajectoryMath& math = *world.config->TrajectoryMath;
  const float step = world.contexts.time.FixedStep;

  void MoveBallTo(float z) {
    ball.ball().ParametricTime = ball.flightState().Trajectory().TimeAtPosition({0, 0, z}, 0, 4, 0.0001f, 40);
  }
  auto Solve() {
    return FreezeUtil::SolveCharacterBallIntersection(math, step, ball, player.position().Position,
                                                      *player.gameplayAttributes().CharacterAttributes);
  }
};

TEST_F(PassingBall, IsMetBesideThePlayer) {
  MoveBallTo(9);
  EXPECT_FALSE(Solve());
  MoveBallTo(11.2f);
  const auto contact = Solve();
  ASSERT_TRUE(contact);
  EXPECT_GT(contact->ExtraTicks, 0);
  EXPECT_NEAR(contact->StrokePoint.z, 12, 1);
  EXPECT_TRUE(IsGround(contact->StrokeType));
  EXPECT_TRUE(IsForehand(contact->StrokeType));
  EXPECT_FLOAT_EQ(contact->ScoreVariables.Accuracy, 1);
  EXPECT_FLOAT_EQ(contact->ScoreVariables.BallHeight, contact->StrokePoint.y);
}

TEST_F(PassingBall, PointIsOneThatTheBallReallyPasses) {
  MoveBallTo(11);
  const NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
  const auto [ticks, position] = FreezeUtil::FindFixedSteppedStrokePoint(math, step, {-2, 1, 12.5f}, ball);
  ASSERT_GT(ticks, 1);
  const auto after = [&](int32_t steps) {
    return flight.PositionAtTime(ball.ball().ParametricTime + 1.2f * step * static_cast<float>(steps));
  };
  EXPECT_LT(core::Distance(position, after(ticks - 1)), 1e-4f);
  EXPECT_LE(position.z, 12.5f);
  EXPECT_GE(after(ticks).z, 12.5f);

  // The ball doesn't pass points behind it, or too far ahead.
  for (const float z : {10.5f, 30.f}) {
    const Vector3 point{-2, 1, z};
    const auto none = FreezeUtil::FindFixedSteppedStrokePoint(math, step, point, ball);
    EXPECT_EQ(none.Ticks, 0);
    EXPECT_EQ(none.Position, point);
  }
}

TEST_F(PassingBall, IsLostOneMetreBehindThePlayer) {
  MoveBallTo(12.95f);
  EXPECT_FALSE(FreezeUtil::IsEarlyPoint(ball, player));
  MoveBallTo(13.05f);
  EXPECT_TRUE(FreezeUtil::IsEarlyPoint(ball, player));
}

}  // namespace
}  // namespace match::testing
