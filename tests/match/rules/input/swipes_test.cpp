/*
 * Checks what swipes lead to: strokes, swings at nothing, or the throw of a serve. Finger events
 * are queued before a step and read during it, and match.seen and match.analytics record the
 * outcome. A finished swipe is held until the planned contact, while one made after the contact
 * counts at once, up to the end of the tolerance.
 */
#include "match/model/components/fake_stroke_animation_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/rules/input/input_world.h"

using namespace match;
using namespace match::testing;
using core::Vector2;
using core::Vector3;

namespace {

// A swipe up the screen within one step and the next.
void Swipe(InputWorld& match, Vector2 from = {270, 300}, Vector2 to = {270, 560}, float seconds = 0.15f) {
  // The finger is down at the end of the first step and lifted in the second, so each swipe uses
  // two ticks. Callers must plan their contact with that in mind.
  match.finger->Begin(from);
  match.finger->Move(core::Lerp(from, to, 0.5f), seconds / 2);
  match.world.Step();
  match.finger->End(to, seconds / 2);
  match.world.Step();
}

// Each call plays the same swipe in a new world, so that results differ by the seed alone. The
// swipe is over at tick 2, and the 6 steps after it pass the contact at tick 6. at(0) throws if
// there is no stroke, since a function that returns a value can't use ASSERT_EQ.
StrokeInputComponent StrokeOf(int32_t strokeSeed) {
  InputWorld match(strokeSeed);
  match.PlanContact(6);
  Swipe(match);
  match.world.Step(6);
  EXPECT_EQ(match.seen->strokes.size(), 1u);
  return match.seen->strokes.at(0);
}

}  // namespace

TEST(Swipes, BecomeTheStrokeThatTheyDraw) {
  const StrokeInputComponent stroke = StrokeOf(1);
  EXPECT_EQ(stroke.SimulationTick, 6);
  EXPECT_EQ(stroke.OwnerId, 1);
  // The value expected here equals the swipe's duration in seconds, while the normalized speed on
  // the next line is the one that grows towards 1 for faster flights.
  EXPECT_NEAR(stroke.SwipeSpeed, 0.15f, 1e-5f);
  EXPECT_NEAR(stroke.SwipeNormalizedSpeed, 0.8f, 0.001f);
  EXPECT_NEAR(stroke.SwipeDirection.z, 1, 0.001f);
  EXPECT_GT(stroke.TargetPosition.z, 0);
  // A swipe of speed 0.8 takes a fifth of the way from the fastest flight to the slowest.
  EXPECT_NEAR(stroke.TimeToLandWithoutPowerDump, stroke.MinTimeToLand + (2 - stroke.MinTimeToLand) * 0.2f,
              1e-3f);
  EXPECT_GE(stroke.TimeToLand, stroke.TimeToLandWithoutPowerDump);

  // The ball lands near the aim, not on it.
  const InputWorld match;
  // Flies the ball from the contact point with the stroke's own velocity and time, which shows
  // where it really comes down rather than where it was aimed.
  const auto landing = [&](const StrokeInputComponent& s) {
    return match.world.config->TrajectoryMath->WorldSpacePositionAtTime(
        *match.world.config->WorldConstants, {1, 1, -12}, s.InitialVelocity, s.TimeToLand, false);
  };
  const float error = core::Distance(landing(stroke), stroke.TargetPosition);
  EXPECT_GT(error, 0.01f);
  EXPECT_LT(error, 2 * match.world.config->Parameters.RadialErrorByScore(80) *
                           match.world.config->Parameters.RadialErrorMultiplierBySwipeNormalizedSpeed(0.8f) +
                       0.05f);

  // The seeds decide the error.
  EXPECT_EQ(StrokeOf(1).InitialVelocity, stroke.InitialVelocity);
  EXPECT_GT(core::Distance(StrokeOf(2).InitialVelocity, stroke.InitialVelocity), 0.01f);
}

// The contact is at tick 10; strokes count until tick 20.
TEST(Swipes, CountFromTheContactUntilTheToleranceEnds) {
  struct Case {
    const char* name;
    int32_t begin, end;  // the ticks of the finger; 0 for never
    int32_t stroke;      // at which tick; 0 for none
    const char* reported;
  };
  // An early swipe waits for tick 10, a later one is struck on the tick in which it ends. A finger
  // that is still down at tick 20 is struck as far as it got. Tick 21 is the first one past the
  // tolerance, so the miss is reported there, and a swipe after that adds a report of its own.
  const Case cases[] = {
      {"early", 2, 3, 10, ""},
      {"at the contact", 9, 10, 10, ""},
      {"in time", 14, 15, 15, ""},
      {"unfinished", 18, 0, 20, ""},
      {"late", 22, 23, 0, "none 10 21;late 10 20;"},
      {"never", 0, 0, 0, "none 10 21;"},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.name);
    InputWorld match;
    match.PlanContact(10);
    // Events for a tick are raised before its step. The loop runs to 26 so that the late swipe,
    // which ends at 23, still has time to be reported.
    for (int32_t tick = 1; tick <= 26; ++tick) {
      if (tick == c.begin) match.finger->Begin({270, 300});
      if (tick == c.begin) match.finger->Move({270, 450}, 0.05f);
      if (tick == c.end) match.finger->End({270, 560}, 0.05f);
      match.world.Step();
      // Once struck, the ball flies on.
      if (!match.seen->strokes.empty() && match.player.hasReceiver()) {
        match.player.RemoveReceiver();
        match.player.RemoveStrokeContact();
      }
    }
    ASSERT_EQ(match.seen->strokes.size(), c.stroke ? 1u : 0u);
    for (const StrokeInputComponent& stroke : match.seen->strokes) EXPECT_EQ(stroke.SimulationTick, c.stroke);
    EXPECT_EQ(match.analytics->events, c.reported);
    EXPECT_EQ(match.seen->noStrokes.size(), c.stroke ? 0u : 1u);
    EXPECT_EQ(match.seen->lateStrokes, std::string_view(c.name) == "late");
    // No case may leave a saved swipe behind, or it could be taken for the answer to a later ball.
    EXPECT_TRUE(match.world.contexts.game.GetGroup(GameMatcher::SavedStrokeInput).IsEmpty());
  }
}

TEST(Swipes, ShowDevelopersWhatPowerDumpsMakeOfThem) {
  InputWorld match;
  match.ball.ReplaceBallScore(40, 40, 0, 0, 0, 0);
  match.PlanContact(4);
  Swipe(match);
  match.world.Step(4);
  ASSERT_EQ(match.seen->strokes.size(), 1u);
  const StrokeInputComponent& stroke = match.seen->strokes[0];
  EXPECT_GT(stroke.TimeToLand, stroke.TimeToLandWithoutPowerDump);
  char expected[80];
  // Only the beginning of the label is compared. What follows the last dash is left open.
  std::snprintf(expected, sizeof expected, "MinTtl %.4f - NoDumpTtl %.4f\n%.4f -- ", stroke.MinTimeToLand,
                stroke.TimeToLandWithoutPowerDump, stroke.TimeToLand);
  EXPECT_TRUE(match.label->text.starts_with(expected)) << match.label->text;
}

TEST(Swipes, AimForwardAboveTheHorizonToo) {
  InputWorld match;
  match.PlanContact(4);
  // The end point is as high as the sky in the moves tests, so there is no ground below it to aim
  // at. The direction must still point forward and the velocity must not become infinite or NaN.
  Swipe(match, {270, 1060}, {290, 1165});
  match.world.Step(4);
  ASSERT_EQ(match.seen->strokes.size(), 1u);
  EXPECT_GT(match.seen->strokes[0].SwipeDirection.z, 0.9f);
  EXPECT_TRUE(std::isfinite(match.seen->strokes[0].InitialVelocity.Magnitude()));
}

TEST(Swipes, SwingAtNothingOutOfTurnAndRestBetweenPoints) {
  InputWorld match;
  const auto swings = match.world.contexts.game.GetGroup(GameMatcher::FakeStrokeAnimation);
  const auto entities = [&] { return match.world.contexts.game.GetEntities().Count(); };
  match.world.gameState.isIntermission(true);
  const uint32_t before = entities();
  Swipe(match);
  EXPECT_EQ(entities(), before);
  match.world.gameState.isIntermission(false);

  match.player.AddMovement({1, 0, 3}, 0, {4, 0, 3}, 3);
  Swipe(match, {270, 300}, {270, 560}, 0.09f);
  ASSERT_EQ(swings.Count(), 1u);
  using enum StrokeType;
  EXPECT_EQ(swings.Single().fakeStrokeAnimation().Type, Backhand | Ground | Optimal | SuperStrong);
  // The swing from the swipe before is still there, so this one adds no second.
  Swipe(match);
  EXPECT_EQ(swings.Count(), 1u);
  EXPECT_TRUE(match.seen->strokes.empty());
}

TEST(Swipes, ThrowTheBallToServe) {
  InputWorld match;
  match.player.AddServer(0);
  match.ball.isInGame(false);
  match.world.gameState.AddStartRally(1);
  match.finger->Begin({270, 300});
  match.world.Step();
  EXPECT_EQ(match.seen->throws, 0);
  match.world.gameState.RemoveStartRally();
  // Pressing the finger is enough to throw; it needn't move or lift. The press during the start of
  // the rally threw nothing, so a new one is made.
  match.finger->Begin({270, 300});
  match.world.Step();
  EXPECT_EQ(match.seen->throws, 1);
}
