#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

// A ball on its way from player 2 to player 1.
struct BallWarpTest : core::EngineTest {
  BallWarpTest() {
    world.AddShownPlayer(2, {0, 0, 12});
    ball.AddWarpedParametricTime(0, 0, 0, 0, 0);
    ball.isValidTrajectory(true);
  }
  float Shown() const { return ball.warpedParametricTime().ParametricTime; }
  void Fly(int32_t ticks) {
    for (; ticks > 0; --ticks) {
      const float before = Shown();
      ball.ball().ParametricTime += world.contexts.time.FixedStep;
      world.Step();
      ASSERT_GE(Shown(), before);
      ASSERT_GE(ball.warpedParametricTime().NextFrameParametricTime, Shown());
    }
  }

  testing::PresentationWorld world{{"BallWarpResetSystem", "BallWarpParametricTimeSystem"}};
  match::GameEntity& receiver = world.AddShownPlayer(1, {0, 0, -12});
  match::GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 6, -20});
};

TEST_F(BallWarpTest, WaitsOnlyForReceiversWhoHaventSwung) {
  constexpr int32_t ticks = 26;
  const float step = world.contexts.time.FixedStep, contact = float(ticks) * step;
  const auto pace = [&] { return (ball.warpedParametricTime().NextFrameParametricTime - Shown()) / step; };
  Fly(1);
  receiver.AddReceiver(1);
  const int32_t swing = receiver.clock().Tick + ticks - 1, hit = swing + 2;
  receiver.AddStrokeContact(ticks, swing, {0, 1, -12}, match::StrokeType::Forehand, {}, false);
  Fly(ticks - 2);
  receiver.AddStroking(1, swing, 11, hit, match::StrokeType::Forehand, {}, {}, {}, 1, 1, 1, 1, 1);
  while (receiver.clock().Tick < hit - 1) {
    Fly(1);
    EXPECT_GT(pace(), 0.85f);
  }
  Fly(1);
  EXPECT_NEAR(Shown(), contact, 0.01f);  // exactly when the racket arrives

  receiver.RemoveStroking();  // as if the receiver hadn't swung
  Fly(10);
  EXPECT_NEAR(Shown(), contact, 0.01f);
  receiver.isMissedStroke(true);
  Fly(20);
  EXPECT_GT(Shown(), contact + 0.4f);

  world.contexts.game.CreateEntity().AddStrokeCollision(1, 1, 1);
  ball.ball().ParametricTime = 0;
  receiver.isMissedStroke(false);
  receiver.RemoveStrokeContact();
  receiver.RemoveReceiver();
  world.Step();
  EXPECT_LT(Shown(), 0.05f);  // already on its new flight
}

TEST_F(BallWarpTest, FliesOnEvenlyOnceReceiverAndContactAreKnown) {
  const float step = world.contexts.time.FixedStep;
  const auto flown = [&] {
    const float seen = ball.warpedParametricTime().NextFrameParametricTime;
    Fly(1);
    EXPECT_FLOAT_EQ(Shown(), seen);
    return ball.warpedParametricTime().NextFrameParametricTime - Shown();
  };
  Fly(3);
  receiver.AddReceiver(1);
  EXPECT_NEAR(flown(), step, 0.15f * step);
  receiver.AddStrokeContact(35, 35, {0, 1, -12}, match::StrokeType::Forehand, {}, false);
  for (int i = 0; i < 10; ++i) EXPECT_NEAR(flown(), step, 0.15f * step);
}

// The stroke becomes known so late that the visible ball must run far ahead of its usual time to meet the
// racket.
TEST_F(BallWarpTest, HurriesEvenlyAfterAGapInTheNetwork) {
  constexpr int32_t ticks = 35, late = 15;
  const float step = world.contexts.time.FixedStep;
  const int32_t hit = receiver.clock().Tick + ticks - late;
  receiver.AddReceiver(1);
  receiver.AddStrokeContact(ticks, hit - 2, {0, 1, -12}, match::StrokeType::Forehand, {}, false);
  Fly(1);
  const float pace = ball.warpedParametricTime().NextFrameParametricTime - Shown();
  EXPECT_GT(pace, 1.5f * step);
  while (receiver.clock().Tick < hit - 3) {
    const float seen = ball.warpedParametricTime().NextFrameParametricTime;
    Fly(1);
    EXPECT_FLOAT_EQ(Shown(), seen);
    EXPECT_NEAR(ball.warpedParametricTime().NextFrameParametricTime - Shown(), pace, 0.01f * step);
  }
}

TEST_F(BallWarpTest, AnOpponentsBallLeavesTheRacketThoughItIsKnownLater) {
  const float step = world.contexts.time.FixedStep;
  Fly(30);
  world.contexts.game.CreateEntity().AddStrokeCollision(2, 1, 1);
  ball.ball().ParametricTime = step;
  world.Step();
  EXPECT_FLOAT_EQ(Shown(), 0);
  Fly(12);
  EXPECT_NEAR(Shown(), 13 * step, 0.1f * step);
}

TEST_F(BallWarpTest, InPracticeOnlyTheMachinesBallsWait) {
  testing::PresentationWorld practice({"PracticeBallWarpParametricTimeSystem"});
  match::GameEntity& player = practice.AddShownPlayer(1, {0, 0, -12});
  match::GameEntity& shot = practice.AddBall(2, {0, 1, 11}, {0, 6, -20});
  shot.AddWarpedParametricTime(0, 0, 0, 0, 0);
  player.AddReceiver(1);
  player.AddStrokeContact(20, 20, {0, 1, -12}, match::StrokeType::Forehand, {}, false);
  const float contact = 20 * practice.contexts.time.FixedStep;
  const auto shownAt = [&](float time) {
    shot.ball().ParametricTime = time;
    practice.Step();
    return shot.warpedParametricTime().ParametricTime;
  };
  for (float time = 0; time < contact + 0.3f; time += 0.05f) shownAt(time);
  EXPECT_NEAR(shownAt(contact + 0.3f), contact, 0.02f);
  shot.isLocal(true);  // the player has struck the ball
  for (float time = 0; time < contact + 0.3f; time += 0.05f) EXPECT_NEAR(shownAt(time), time, 1e-4f);
}

}  // namespace
}  // namespace presentation
