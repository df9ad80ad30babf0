/*
 * Follows a stroke from the swipe to the new flight of the ball, in worlds that run only the
 * systems named in their constructor. The Stroke fixture sets up a striker, a ball and an inbounds
 * area; a test calls Receive, or throws the ball for a serve, and then Strike, which sends the
 * input twice: first to learn the target, then with the velocity that reaches it. The flight is
 * then read from the ball. The tests after the fixture's cover single systems: the override of a
 * stroke's values, the stroke made from an aim and the end of the tutorial's tolerance.
 */
#include "match/model/components/aim_component.h"
#include "match/model/components/character_spin_buff_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/spin_type.h"
#include "match/simulation/ball/ball_stroke_system.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/config/swipe_assist.h"
#include "match/simulation/match_world.h"
#include "match/simulation/strokes/compute_target_position_system.h"
#include "match/simulation/strokes/stroke_override_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::testing {
namespace {

using core::Vector3;

void ExpectNear(Vector3 actual, Vector3 expected, float error = 0.01f) {
  EXPECT_LT(core::Distance(actual, expected), error) << core::ToString(actual) << core::ToString(expected);
}

// Player 1 strikes. The systems lead from the aim to the new flight. The test itself fills in the time to
// land, which other systems of the aim would provide.
class Stroke : public ::testing::Test {
 protected:
  MatchWorld world{"StrokeInfoCleanUpSystem",     "CreateStrokeInfoFromStrokeSystem",
                   "ComputeTargetPositionSystem", "ServeThrowSystem",
                   "StrokingStateSystem",         "BallSimulationSystems"};
  // These references point to entities of world, which must be declared first and outlive them.
  GameEntity& striker = world.AddPlayer(1, {1, 0, -12.2f});
  GameEntity& ball = world.contexts.game.CreateEntity();
  GameStateEntity& inbounds = world.contexts.gameState.CreateEntity();

  Stroke() {
    ball.AddBall(1, 0, world.config->Parameters.BallRadius());
    ball.AddClock(0);
    ball.isClockable(true);
    inbounds.AddInboundsArea(1);
    // This is the area for rallies; the serve test replaces it with a service box.
    inbounds.AddRect(world.rules->GetRallyInboundsRect(Team::A));
  }

  // The ball comes to the striker, who is about to meet it.
  void Receive(Vector3 strokePoint) {
    const StrokeType forehand = StrokeType::Forehand | StrokeType::Optimal | StrokeType::Ground;
    // Ball and striker get the same contact. Its tick leaves room for the two steps that Strike
    // needs before the racket meets the ball.
    for (GameEntity* entity : {&ball, &striker})
      entity->AddStrokeContact(10, world.NextTick() + 2, strokePoint, forehand, {}, false);
    ball.AddExpectedReceiver(1);
    ball.AddOwner(2);
  }

  // Strikes at the target that the aim gives.
  void Strike(Vector3 direction, float swipeLength, float timeToLand) {
    // Velocity and target stay empty, since this first pass only makes the systems compute the
    // target from direction and swipe length.
    Input({}, {}, direction, swipeLength, timeToLand);
    world.Step();
    const Vector3 target = striker.strokeInfo().TargetPosition;
    // Solved backwards from the target, so that the ball lands there after timeToLand. The second
    // input carries the result, as a real message would.
    const Vector3 velocity = world.config->TrajectoryMath->GetWorldSpaceInitialVelocity(
        *world.config->WorldConstants, striker.strokeContact().StrokePoint, target, timeToLand);
    Input(velocity, target, direction, swipeLength, timeToLand);
    world.Step();
    // A failed ASSERT leaves only this helper, and the calling test goes on with its own checks.
    ASSERT_TRUE(striker.hasStroking());
    // Steps on until the racket has met the ball. The limit of 10 makes a missed ball a failure
    // instead of an endless loop.
    for (int32_t i = 0; !ball.hasStrokeCollision(); ++i) {
      ASSERT_LT(i, 10);
      world.Step();
    }
  }

  void Input(Vector3 velocity, Vector3 target, Vector3 direction, float swipeLength, float timeToLand) {
    // The input is meant for the next tick, so a call has to be followed by a Step to take effect.
    world.Input().AddStrokeInput(
        world.NextTick(), 1,
        {1, velocity, target, 0.7f, direction, swipeLength, 0.2f, timeToLand, timeToLand, timeToLand});
  }

  const NewRudaraBallTrajectory& Flight() const { return ball.flightState().Trajectory(); }
  // Makes sense only for a flight that crosses the net; its time of crossing is used for the
  // height.
  float HeightAboveNet() const {
    return Flight().PositionAtTime(Flight().CrossNetTime()).y - ball.flightState().NetHeight();
  }
};

TEST_F(Stroke, ServesFromTheTossIntoTheServiceBox) {
  inbounds.ReplaceRect(world.rules->GetServeInboundsRect(0, 0, Team::A));
  striker.AddServer(0);
  const int32_t thrownAt = world.NextTick();
  world.Input().AddThrowInput(thrownAt, 1);
  world.Input().AddThrowInput(thrownAt, 1);  // a doubled message changes nothing
  world.Step();
  EXPECT_EQ(ball.strokeContact().StrokeTick, thrownAt + 16);
  EXPECT_TRUE(ball.isInGame());
  // Twelve steps after the throw, four ticks remain before the stroke at tick 16: Strike uses two
  // of them for its inputs and waits through the rest.
  world.Step(12);
  const Vector3 strokePoint{1, 2.7f, -12.2f};
  ExpectNear(Flight().PositionAtTime(0.8f), strokePoint);

  Strike({-3, 0, 17.2f}, 560, 1.010f);
  EXPECT_EQ(striker.stroking().CollisionTick, thrownAt + 16);
  // The stroke has replaced the flight of the toss, so time 0 is now the moment of the stroke.
  ExpectNear(Flight().PositionAtTime(0), strokePoint);
  // The ball starts faster than the average it needs, 17.12 / 1.01 = 16.95 along z, because it
  // loses speed on the way.
  ExpectNear(Flight().VelocityAtTime(0), {-3.25f, 2.18f, 18.65f}, 0.02f);
  ExpectNear(Flight().BouncePosition(1), {-1.99f, 0, 4.92f});
  EXPECT_NEAR(Flight().TimeTillNthBounce(1), 1.010f, 0.002f);
  EXPECT_NEAR(HeightAboveNet(), 0.88f, 0.01f);
  EXPECT_TRUE(ball.isValidTrajectory());
  EXPECT_TRUE(ball.isService());
  EXPECT_FALSE(ball.isLet());

  // These marks last for the tick of the stroke only; code that reacts to them has no second
  // chance.
  EXPECT_TRUE(ball.hasServing());
  world.Step();
  EXPECT_FALSE(ball.hasServing());
  EXPECT_FALSE(ball.hasStrokeCollision());
}

TEST_F(Stroke, ForehandLandsWhereItIsAimed) {
  Receive({1.2f, 0.85f, -12.6f});
  Strike({-3, 0, 21}, 500, 1.113f);
  // A swipe of 500 reaches 500 / 45 − 1.85 = 9.26 past the net, measured along the aim. As the aim
  // is slightly diagonal, 9.26 × 21 / 21.21 = 9.17 of it is depth.
  ExpectNear(Flight().BouncePosition(1), {-1.91f, 0, 9.17f});
  EXPECT_NEAR(Flight().TimeTillNthBounce(1), 1.113f, 0.002f);
  EXPECT_TRUE(ball.isValidTrajectory());
  EXPECT_TRUE(ball.isLandInbounds());
  // The second argument is the distance allowed from the bounce: 10.1 − 9.17 = 0.93 is within 1,
  // while 10.3 − 9.17 = 1.13 isn't.
  EXPECT_TRUE(BallTrajectoryHelper::QuickEvaluateBallTrajectory({-1.91f, 10.1f}, 1, ball));
  EXPECT_FALSE(BallTrajectoryHelper::QuickEvaluateBallTrajectory({-1.91f, 10.3f}, 1, ball));
  EXPECT_FALSE(ball.isService());
  EXPECT_FALSE(ball.hasStrokeContact());
  EXPECT_FALSE(ball.hasExpectedReceiver());

  // The swing ends some steps after the stroke.
  const int32_t end = striker.stroking().StartTick + striker.stroking().TicksDuration;
  // The swing still counts in its last tick and is removed by the step after it.
  world.Step(end - striker.clock().Tick);
  EXPECT_TRUE(striker.hasStroking());
  world.Step();
  EXPECT_FALSE(striker.hasStroking());
}

TEST_F(Stroke, BallStoppedByTheNetLosesItsPower) {
  Receive({1.2f, 0.85f, -12.6f});
  striker.AddPowerBuff(2);
  // The target is the same as for the good forehand, but with 0.6 instead of 1.113 to get there
  // the flight is too flat to clear the net.
  Strike({-3, 0, 21}, 500, 0.6f);
  ASSERT_FALSE(Flight().CrossNet());
  EXPECT_FALSE(ball.isValidTrajectory());
  // Even an allowed distance of 100 doesn't help a ball that fails to cross the net.
  EXPECT_FALSE(BallTrajectoryHelper::QuickEvaluateBallTrajectory({}, 100, ball));
  const float step = world.contexts.time.FixedStep;
  world.Step();
  // Power speeds up the time along the flight and leaves its path alone: with power 2 the ball
  // covers two steps per tick.
  EXPECT_FLOAT_EQ(ball.ball().ParametricTime, 2 * step);
  while (!Flight().CrossedNetAtTime(ball.ball().ParametricTime)) {
    EXPECT_EQ(ball.flightState().BallPower(), 2);
    world.Step();
  }
  const float stopped = ball.ball().ParametricTime;
  world.Step();
  // Once it has reached the net, the ball is back to one step per tick.
  EXPECT_FLOAT_EQ(ball.ball().ParametricTime, stopped + step);
}

TEST_F(Stroke, PendingSpinBendsTheBounceOnce) {
  Receive({1.2f, 0.85f, -12.6f});
  striker.AddPendingCharacterSpinBuff(SpinType::Topspin, 1.2f, 0.5f, 1.3f);
  Strike({-3, 0, 21}, 500, 1.113f);
  const float horizontal = world.config->Terrain->GetRestitution(-5).x;
  // The stroke turns the pending buff into an active one: 0.5 scales the horizontal part of the
  // bounce and 1.3 becomes the power of the ball. The pending buff is gone afterwards, so a later
  // stroke can't use it again.
  EXPECT_FLOAT_EQ(ball.flightState().Restitution().x, horizontal * 0.5f);
  EXPECT_FLOAT_EQ(ball.flightState().BallPower(), 1.3f);
  EXPECT_FALSE(striker.hasPendingCharacterSpinBuff());
  EXPECT_EQ(striker.characterSpinBuff().Type, SpinType::Topspin);
}

TEST_F(Stroke, PowerBonusesAddUp) {
  struct Case {
    std::optional<float> power, critical, spin;
    float expected;
  };
  // Only what exceeds 1 is added: 1.2 and 1.5 give 1 + 0.2 + 0.5 = 1.7, not the product 1.8. Next
  // to a critical stroke, a power of 0.8 takes nothing away and the result stays 1.5.
  const Case cases[] = {{{}, {}, {}, 1},        {1.2f, {}, {}, 1.2f}, {1.2f, 1.5f, {}, 1.7f},
                        {0.8f, 1.5f, {}, 1.5f}, {{}, {}, 1.3f, 1.3f}, {1.2f, 1.5f, 1.3f, 2.f}};
  for (const Case& c : cases) {
    // A new entity for each case keeps the buffs of the earlier ones out.
    GameEntity& player = world.contexts.game.CreateEntity();
    if (c.power) player.AddPowerBuff(*c.power);
    if (c.critical) player.AddCharacterCriticalBuff(*c.critical);
    if (c.spin) player.AddCharacterSpinBuff(SpinType::Topspin, 1, 1, *c.spin);
    EXPECT_FLOAT_EQ(BallStrokeSystem::GetBallPower(StrokeType::Forehand,
                                                   *striker.gameplayAttributes().CharacterAttributes, player),
                    c.expected);
  }
}

TEST_F(Stroke, TargetsLieOnTheAimBehindTheNet) {
  const auto target = [&](Vector3 direction, float swipeLength) {
    Input({}, {}, direction, swipeLength, 1);
    world.Step();
    return striker.strokeInfo().TargetPosition;
  };
  Receive({0, 1, -10});
  // Swipe length divided by 45 gives metres, less a fixed 1.85185, counted from the net: 450 / 45
  // = 10.
  ExpectNear(target({0, 0, 1}, 450), {0, 0, 10 - 1.85185f}, 1e-4f);
  ExpectNear(target({0, 0, -1}, 450), {0, 0, 10 - 1.85185f}, 1e-4f);  // never into the own half
  // Here 54 / 45 = 1.2 is less than the fixed part, so the target lies 0.65 before the net.
  ExpectNear(target({0, 0, 1}, 54), {0, 0, 1.2f - 1.85185f}, 1e-4f);

  // If the aim passes beside the net, the target keeps the direction, and lies as far away as for a shot past
  // the net's end.
  const Vector3 wide = target({5, 0, 1}, 450);
  EXPECT_NEAR(wide.x / (wide.z + 10), 5, 1e-3f);
  // The net ends at x = 9.15. The same 8.15 is added there along the line from the striker through
  // that end, and the distance is what the wide shot must match.
  const Vector3 pastTheEnd = Vector3{9.15f, 0, 0} + Vector3{9.15f, 0, 10}.Normalized() * (10 - 1.85185f);
  EXPECT_NEAR(core::Distance(wide, {0, 1, -10}), core::Distance(pastTheEnd, {0, 1, -10}), 1e-3f);
}

TEST_F(Stroke, AssistShortensOnlyWhatIsALittleTooLong) {
  Receive({0, 0, -10});
  const auto landing = [&](float metresBehindNet) {
    // Turns the conversion from swipe to target around, so that a test can name the landing depth
    // it wants.
    Input({}, {}, {0, 0, 1}, (metresBehindNet + 1.85185f) * 45, 1);
    world.Step();
    return striker.strokeInfo().TargetPosition.z;
  };
  const float baseline = 11.89f;
  EXPECT_NEAR(landing(13), 13, 1e-3f);
  striker.AddSwipeAssistConfig(std::make_shared<SwipeAssist>(SwipeAssist{3, 0.95f}));
  // The length from the striker is 23, and 23 × 0.95 = 21.85 is below the 21.89 to the baseline,
  // so one shortening is enough. The target is then put on the baseline, not at the shortened
  // 11.85.
  EXPECT_NEAR(landing(13), baseline, 1e-3f);
  EXPECT_NEAR(landing(11), 11, 1e-3f);
  EXPECT_NEAR(landing(15.4f), baseline, 1e-3f);  // 25.4 m × 0.95³ = 21.78 m, just below 21.89 m
  // Three shortenings are the limit, and 25.6 × 0.95³ = 21.95 is still too long. The target then
  // stays as it was instead of being shortened in part.
  EXPECT_NEAR(landing(15.6f), 15.6f, 1e-3f);
}

TEST(StrokeOverride, ServerTrustsOnlyItsOwnResult) {
  MatchWorld world{"StrokeOverrideSystem"};
  GameEntity& player = world.AddPlayer(1, {0, 0, -12});
  player.AddStrokeInfo({}, 500, 0.2f, 0.7f, {1, 2, 3}, 1.1f, 1.1f, 1, {0, 0, 9}, {});
  InputEntity& input = world.contexts.input.CreateEntity();
  // The message differs from the stroke info in velocity, target and time to land, so equal values
  // below can only come from the override.
  input.AddStrokeInput(1, 1, {1, {9, 9, 90}, {5, 0, 11}, 1, {}, 500, 0.2f, 0.01f, 0.01f, 0.01f});
  StrokeOverrideSystem(world.contexts).Execute();
  EXPECT_EQ(input.strokeInput().InitialVelocity, (Vector3{1, 2, 3}));
  EXPECT_EQ(input.strokeInput().TargetPosition, (Vector3{0, 0, 9}));
  EXPECT_EQ(input.strokeInput().TimeToLand, 1.1f);

  // Compares two vectors. A difference of 0.1 is still accepted, anything just above it is
  // reported.
  EXPECT_FALSE(StrokeOverrideSystem::PossibleHackDetected({0, 0, 0.1f}, {}));
  EXPECT_TRUE(StrokeOverrideSystem::PossibleHackDetected({0, 0.1001f, 0}, {}));
}

TEST(StrokeFromAim, BeginsWhenTheFingerLeavesTheScreen) {
  MatchWorld world{"StrokeInfoCleanUpSystem", "CreateStrokeInfoFromAimSystem", "ComputeTargetPositionSystem",
                   "FillAimWithStrokeInfoSystem"};
  GameEntity& player = world.AddPlayer(1, {0, 0, -12});
  world.AddBall(2, {0, 1, 10}, {0, 3, -15});
  player.AddStrokeContact(10, 10, {0, 1, -10}, StrokeType::Forehand, {}, false);
  player.AddAim({{0, 0, 1}, 450, 0.2f, 0, {}, 0, 0, 0, {}, {}});
  world.Step();
  EXPECT_FALSE(player.hasStrokeInfo());
  // Until this input arrives, the aim alone must not begin a stroke.
  world.Input().AddTouchEnded({}, {}, 0);
  world.Step();
  // The target travels from the aim to the stroke info, is computed there and is written back to
  // the aim in the same step.
  ExpectNear(player.aim().TargetPosition, {0, 0, 10 - 1.85185f}, 1e-4f);
  world.Step();
  // The stroke info lives for one tick; if it stayed, the same release would count as another
  // stroke.
  EXPECT_FALSE(player.hasStrokeInfo());
  // A timeout begins the stroke too, without the finger having left the screen.
  player.isStrokeInputTimeout(true);
  world.Step();
  EXPECT_TRUE(player.hasStrokeInfo());
}

TEST(StrokeTolerance, OfTutorialsEndsWithTheFirstStroke) {
  const struct {
    const char* what;
    int32_t striker;
    bool received, saved, ends;  // received: as the server gets it from a client
  } cases[] = {{"the player's message", 1, true, false, true},
               {"the opponent's", 2, true, false, false},
               {"a stroke without a swipe", 1, false, false, false},
               {"a swipe that waited", 1, false, true, true}};
  // A message ends the tolerance if it is from the player. A stroke made in this world ends it
  // only if a saved swipe is there to explain it.
  for (const auto& [what, striker, received, saved, ends] : cases) {
    MatchWorld world{"RemoveDelayStrokeToleranceSystem"};
    GameEntity& player = world.AddPlayer(1, {0, 0, -12});
    world.AddPlayer(2, {0, 0, 12});
    GameEntity& ball = world.AddBall(2, {0, 1, 10}, {0, 3, -15});
    // Player and ball carry the tolerance together, and both must lose or keep it; one left over
    // would treat the next stroke differently on each side.
    for (GameEntity* entity : {&player, &ball}) entity->AddDelayStrokeTolerance(1);
    if (saved) world.contexts.game.CreateEntity().AddSavedStrokeInput(striker, {.BallId = 1});
    if (received)
      world.Input().AddPreStrokeInput({1, striker, {1, {}, {}, 0, {}, 0, 0, 0, 0, 0}});
    else
      world.Strike(striker);
    world.Step();
    EXPECT_EQ(player.hasDelayStrokeTolerance(), !ends) << what;
    EXPECT_EQ(ball.hasDelayStrokeTolerance(), !ends) << what;
  }
}

}  // namespace
}  // namespace match::testing
