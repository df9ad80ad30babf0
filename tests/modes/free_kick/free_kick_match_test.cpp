/*
 * Plays free kick matches and checks outcomes, scores, nets, reports, resuming and the tutorial. A
 * FreeKick game joins a practice match to a court of its own; StepBoth moves both on and, in the
 * step where a stroke is first seen, calls the test's bend function, if there is one. Bend gives
 * the flight a new initial velocity, either a fixed one through BendTo or one that BendToTarget
 * finds by looking ahead with WillHitTarget. Aim and bend must be set before the ball is struck.
 */
#include "modes/free_kick/free_kick_match.h"

#include "engine/core/fields.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/world.h"
#include "engine/render/renderer.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/free_kick_game_state_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/free_kick_game_state.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/free_kick/free_kick_obstacle_swapper.h"
#include "modes/free_kick/free_kick_props.h"
#include "modes/free_kick/free_kick_stages.h"
#include "modes/free_kick/free_kick_tutorial.h"
#include "modes/minigames/object_layers.h"
#include "modes/practice/practice_match.h"
#include "presentation/aim/net_visual.h"
#include "presentation/ball/ball_physics.h"
#include "presentation/ball/ball_visual.h"
#include "presentation/gameplay_assets_factory.h"

namespace modes {
namespace {

using core::Vector3;
using match::FreeKickBallOutcome;
using Outcomes = std::vector<FreeKickBallOutcome>;

constexpr float kFixedStep = 0.05f;

// Returns the match as the shipped document describes it.
metagame::FreeKickMatchData FreeKickRecord() {
  const json::Value rules = json::ParseFile("content/metagame/minigames.json").At("free_kick");
  auto data = json::Read<metagame::FreeKickMatchData>(rules.At("match"), json::Lenient, "free kick");
  // Adds the points of each stage's target to the value read, so a perfect match reaches MaxGoals.
  // Each stage here must have a target.
  for (const auto& stage : data.Stages) data.MaxGoals += stage.Target->ScoreMultiplier;
  return data;
}

struct FreeKick : testing::PracticeMatch {
  explicit FreeKick(const metagame::FreeKickMatchData& data, FreeKickSetup setup = {})
      : PracticeMatch(match::ClientMatchKind::FreeKick, kFreeKickMachine,
                      [](match::ClientMatch::Settings& settings) {
                        settings.Match.Seed = 4;  // with this seed, the player reaches every ball
                      }) {
    // These three fields replace what the caller passed; the rest, such as the tutorial, is kept.
    // The callbacks hold this object's address, so a game must stay where it was built.
    setup.Match = data;
    setup.TrackMatchProgress = [this](const auto& now) { reports.push_back(now->ProgressReport()); };
    setup.EndMatch = [this](const auto&, const auto&) { ++ends; };
    state = SetupFreeKick(*match, setup, court.GetTransform());
  }
  // Physics casts name no court, so in a test with several games the colliders of a former court
  // could otherwise disturb the next look-ahead.
  ~FreeKick() { court.DestroyNow(); }

  // Steps the match together with the moving parts of the court.
  void StepBoth() {
    core::Frame::Step(kFixedStep);
    PracticeMatch::Step();
    // std::exchange stores the new value and yields the old one, so this holds only in the step
    // where the ball turns from not struck to struck. Otherwise bend would reset the velocity
    // throughout the flight.
    if (const bool isStruck = Ball().hasFreeKickStruckAt();
        isStruck != std::exchange(wasStruck, isStruck) && isStruck)
      if (bend) bend();
  }
  void PlayUntil(int32_t balls) {
    // Allows 300 steps, or 15 seconds, per ball, so a match that hangs fails below instead of
    // looping forever. BallsResolved is a total and includes restored balls.
    for (int step = 0; step < 20 * 15 * balls && state->BallsResolved < balls; ++step) StepBoth();
    ASSERT_GE(state->BallsResolved, balls);
  }
  Outcomes Played() const {
    Outcomes outcomes;
    for (const match::FreeKickBallResult& ball : state->ScoreTracker) outcomes.push_back(ball.Outcome);
    return outcomes;
  }

  // Redirects the struck ball through `place` on the goal's line, if it gets that far. The ball lands at the
  // depth `landing` after `seconds`.
  void BendTo(core::Vector2 place, float landing, float seconds) {
    match::FlightStateComponent& flight = Ball().flightState();
    const Vector3 from = flight.InitialPosition();
    // Where the ball lands, as a share of the way to the goal's line: below 1 in front of it,
    // above 1 behind it. With from.x 0, place.x 4 and a share of 1.5, the ball lands at x 6 and so
    // crosses the line at 4. The height of place is not used.
    const float share = (landing - from.z) / (kFreeKickMachine.z - from.z);
    const Vector3 to{core::LerpUnclamped(from.x, place.x, share), 0, landing};
    flight.SetInitialVelocity(match::QuadraticDragTrajectoryMath().GetWorldSpaceInitialVelocity(
        *flight.Constants(), from, to, seconds));
  }
  // Looks ahead: true if the ball will hit the target without touching an obstacle.
  bool WillHitTarget() {
    const match::FlightStateComponent& flight = Ball().flightState();
    const auto& trajectory = flight.Trajectory();
    const auto movers = court.GetAllInChildren<FreeKickMover>();
    const double now = core::Time::Now();
    // Parametric time per fixed step, so sample n below is the ball's place n steps from now.
    const float pace = flight.BallPower() * match->Contexts().ScaledFixedStep();
    bool hits = false;
    Vector3 from = trajectory.PositionAtTime(Ball().ball().ParametricTime);
    for (int step = 1; step < 100; ++step) {
      const Vector3 to = trajectory.PositionAtTime(Ball().ball().ParametricTime + pace * float(step));
      // Sets the movers to the time of this sample, so the casts meet them where they will be when
      // the ball arrives.
      for (FreeKickMover* mover : movers) mover->MoveTo(now + step * double(kFixedStep));
      // Sweeps the whole segment between two samples, so that nothing thin between them is missed.
      const auto touches = [&](int layer, float radius) {
        return physics::World::SphereCast(
            from, radius, to - from, Distance(from, to),
            {.layers = 1u << layer, .triggers = true, .atStart = physics::Filter::AtStart::Hit});
      };
      if (touches(kFreeKickObstacleLayer, 0.5f)) break;  // keeps some distance
      if (to.z >= kFreeKickMachine.z) {
        // Only the segment that reaches the goal's line decides, and it must touch both layers.
        hits = touches(kFreeKickTargetLayer, 0.01f) && touches(kObjectColliderLayer, 0.01f);
        break;
      }
      from = to;
    }
    // Every way out of the loop leads here. The movers return to the present, since the search
    // calls this many times within one step and the match goes on from there.
    for (FreeKickMover* mover : movers) mover->MoveTo(now);
    return hits;
  }
  // Tries a grid of flight times, depths and places. Each try overwrites the velocity, so the
  // first that hits is simply left in place. If none does, the last try stays and the failure is
  // not fatal, so the match plays on.
  void BendToTarget() {
    for (const float seconds : {1.4f, 1.8f, 2.2f, 2.6f, 3.f, 1.f})
      for (float landing = 12; landing < 24; landing += 0.8f)
        for (float x = -2.2f; x < 2.3f; x += 0.4f) {
          BendTo({x, 0}, landing, seconds);
          if (WillHitTarget()) return;
        }
    ADD_FAILURE() << "nobody could hit this target: ball " << state->BallsLaunched;
  }

  // Returns how far balls have pushed the nets of the goal.
  float Pushed() const {
    // Starting at 0 ignores knots with a negative z, and gives 0 for a court without nets.
    float farthest = 0;
    for (const presentation::NetVisual* net : court.GetAllInChildren<presentation::NetVisual>())
      for (const Vector3& knot : net->GetObject().Get<render::MeshFilter>()->SharedMesh()->vertices)
        farthest = std::max(farthest, knot.z);
    return farthest;
  }

  core::SceneObject& court = core::SceneObject::Create("Court");
  FreeKickSetup::State state;
  std::function<void()> bend;
  std::vector<json::Value> reports;
  int ends = 0;
  bool wasStruck = false;
};

struct FreeKickMatchTest : core::EngineTest {};

// Ten hit targets give 29 points, the sum of the stages' multipliers. Each ball brings one report,
// and the end adds none.
TEST_F(FreeKickMatchTest, EachGoalLeadsToTheNextStageUntilAllTargetsAreHit) {
  FreeKick game(FreeKickRecord());
  game.aim = Vector3{0, 0, 8};
  game.bend = [&] { game.BendToTarget(); };
  game.PlayUntil(10);
  EXPECT_EQ(game.Played(), Outcomes(10, FreeKickBallOutcome::TargetGoal));
  EXPECT_EQ(game.state->Score, 29);
  EXPECT_EQ(game.state->MaxScore, 29);
  for (const int ends : {0, 1}) {  // the last goal is shown before the game ends
    // No end may come within the first 50 steps, or 2.5 seconds; after 100 there must be exactly
    // one.
    for (int step = 0; step < 50; ++step) game.StepBoth();
    EXPECT_EQ(game.ends, ends);
  }
  EXPECT_EQ(game.state->BallsLaunched, 10);
  EXPECT_EQ(game.reports.size(), 10);
  EXPECT_EQ(game.reports.back()["result"]["goals"].Int(), 29);
}

// Checks the whole list of outcomes after each of five balls. Only the last one scores, and only
// one point, as it enters the goal without hitting the target.
TEST_F(FreeKickMatchTest, OnlyWhatEntersTheGoalCounts) {
  metagame::FreeKickMatchData data = FreeKickRecord();
  data.Stages = {data.Stages.at(5),
                 data.Stages.at(9)};  // the first has a high wall, and its target in the upper left corner
  data.TotalBalls = 5;
  FreeKick game(data);
  game.Ball().AddBallVisual(
      presentation::GameplayAssetsFactory().CreateBallVisual().Get<presentation::BallVisual>(), Vector3());
  const struct {
    std::optional<core::Vector2> place;  // empty if the player lets the ball pass
    float landing, seconds;
    FreeKickBallOutcome outcome;
  } balls[] = {{core::Vector2{4, 0}, 14, 1.6f, FreeKickBallOutcome::Miss},
               {core::Vector2{0, 0}, 8, 0.8f, FreeKickBallOutcome::Blocked},
               {std::nullopt, 0, 0, FreeKickBallOutcome::Miss},
               {core::Vector2{0, 0}, -4, 0.8f, FreeKickBallOutcome::Miss},  // on the player's own side
               {core::Vector2{1.5f, 0}, 12.1f, 1.5f, FreeKickBallOutcome::Goal}};
  Outcomes expected;
  for (int32_t i = 0; const auto& ball : balls) {
    // Without an aim the player does not strike, so bend is not called and the empty place is
    // never read.
    game.aim = ball.place ? std::optional(Vector3{0, 0, 8}) : std::nullopt;
    game.bend = [&] { game.BendTo(*ball.place, ball.landing, ball.seconds); };
    EXPECT_EQ(game.Pushed(), 0);
    game.PlayUntil(++i);
    expected.push_back(ball.outcome);
    EXPECT_EQ(game.Played(), expected);
  }
  game.StepBoth();
  // Visuals whose entity is no longer a Ball, so they belong to balls already played. Putting them
  // into a net by hand must push its knots in the next step.
  const auto left = game.Game().GetGroup(match::GameMatcher::BallVisual.NoneOf(match::GameMatcher::Ball));
  const core::Transform& net = game.court.GetAllInChildren<presentation::NetVisual>().front()->GetTransform();
  for (match::GameEntity& ball : left) ball.ballVisual().SetPosition(net.ToWorld({0, 0.5f, 0}));
  game.StepBoth();
  EXPECT_GT(game.Pushed(), 0.1f);
  EXPECT_EQ(game.state->Score, 1);
  EXPECT_TRUE(game.state->ScoreTracker.front().Crossed);
  // The first ball was bent to x 4, and its crossing is recorded although it missed.
  EXPECT_NEAR(game.state->ScoreTracker.front().CrossX, 4, 0.2f);
  const auto& stages = *game.court.GetAllInChildren<FreeKickObstacleSwapper>().front();
  EXPECT_EQ(stages.CurrentTargetScoreMultiplier(), 3);  // the last ball's stage stays, as no ball follows
}

TEST_F(FreeKickMatchTest, NetsHoldOnlyWhatCameInThroughTheMouth) {
  metagame::FreeKickMatchData data = FreeKickRecord();
  data.Stages = {data.Stages.at(5), data.Stages.at(9)};
  presentation::GameplayAssetsFactory().CreatePhysicalGround();
  // First a ball that passes half a unit outside the goal, then one that goes in, each in a new
  // game.
  for (const bool isGoal : {false, true}) {
    FreeKick game(data);
    game.Ball().AddBallVisual(
        presentation::GameplayAssetsFactory().CreateBallVisual().Get<presentation::BallVisual>(), Vector3());
    const FreeKickGoal goal = FreeKickGoal::Of(game.match->Contexts()
                                                   .gameState.GetGroup(match::GameStateMatcher::Rules)
                                                   .Single()
                                                   .rules()
                                                   .Rules->CourtProperties());
    game.aim = Vector3{0, 0, 8};
    game.bend = [&] {
      isGoal ? game.BendTo({1.5f, 0}, 12.1f, 1.5f) : game.BendTo({goal.XMax + 0.5f, 0}, 14, 1.6f);
    };
    game.PlayUntil(1);  // as one long frame, in which the visible ball stays where it was
    EXPECT_EQ(game.Played(), Outcomes{isGoal ? FreeKickBallOutcome::Goal : FreeKickBallOutcome::Miss});
    // Gives the physical ball one more second to meet the net or to fly past it.
    for (int step = 0; step < 20; ++step) game.StepBoth();
    const auto left = game.Game().GetGroup(match::GameMatcher::BallPhysics.NoneOf(match::GameMatcher::Ball));
    const float behind = left.Single().ballPhysics().Value->RigidBodyPosition().z - goal.Z;
    // A goal must be held within 1.6 behind the line, while a miss must get beyond 2.5. A net that
    // also stopped balls from outside would fail here.
    EXPECT_TRUE(isGoal ? behind < 1.6f : behind > 2.5f) << behind;
  }
}

// Asserts no outcome, only that two balls are resolved in time. The stroke count shows that the
// player did hit a ball, without which the test would prove nothing.
TEST_F(FreeKickMatchTest, GoesOnWhenABallIsStruckAsItIsGivenUp) {
  FreeKick game(FreeKickRecord());
  game.aim = Vector3{0, 0, 8};
  game.stepsLate = 11;
  game.PlayUntil(2);
  EXPECT_GT(game.strokes, 0);
}

TEST_F(FreeKickMatchTest, GoesOnWhereItsPlayerLeftIt) {
  metagame::FreeKickMatchData data = FreeKickRecord();
  {
    // The block ends the first game before the second begins; only the ticks and the result of its
    // last report are carried over.
    FreeKick left(data);
    left.aim = Vector3{0, 0, 8};
    left.bend = [&] { left.BendToTarget(); };
    left.PlayUntil(4);
    const json::Value& report = left.reports.back();
    data.GameTicks = report["gameTicks"].Int();
    data.Result = json::Read<metagame::FreeKickResultData>(report["result"], json::Lenient, "result");
  }
  FreeKick back(data);
  back.StepBoth();
  EXPECT_EQ(back.state->BallsLaunched, 4);
  EXPECT_EQ(back.state->Score, 8);
  EXPECT_EQ(back.Played(), Outcomes(4, FreeKickBallOutcome::TargetGoal));
  EXPECT_TRUE(back.reports.empty());
  back.aim = Vector3{0, 0, 8};
  back.bend = [&] { back.BendToTarget(); };
  // Plays a single ball, since the four restored ones count towards the five: 8 + 3 = 11.
  back.PlayUntil(5);
  EXPECT_EQ(back.state->Score, 11);  // the fifth stage's target is worth three
}

// Records what the tutorial tells its player. Every question for a tap is answered with yes, so no
// step waits.
struct Pupil final : core::Object, IFreeKickTutorialView {
  void ShowCoachMessage(std::string_view key) override { told.emplace_back(key); }
  void ShowBallCounter(int32_t total, int32_t filled) override { EXPECT_EQ(total, 5), resolved = filled; }
  void SetBallsResolved(int32_t balls) override { resolved = balls; }
  void SetBallCounterShown(bool) override {}
  void ShowHandDemo(bool) override {}
  bool ConsumeContinueTap() override { return true; }
  // Hands out the skip once and clears it, so that one request cannot skip twice.
  bool ConsumeSkip() override { return std::exchange(skips, false); }
  void Dispose() override { ++ends; }

  std::vector<std::string> told;
  int32_t resolved = 0;
  int ends = 0;
  bool skips = false;
};

TEST_F(FreeKickMatchTest, ItsTutorialExplainsBothShotsAndCanBeSkipped) {
  metagame::FreeKickMatchData data = FreeKickRecord();
  data.IsTutorial = true;
  data.SecondsToBegin = 0;
  data.TotalBalls = 5;
  data.Stages.resize(2);
  for (const bool skips : {false, true}) {
    // Declared before the game so that it outlives it, as the setup holds a plain pointer to it.
    Pupil pupil;
    int learned = 0;
    FreeKick game(data, {.Tutorial = &pupil, .TutorialCompleted = [&] { ++learned; }});
    game.aim = Vector3{0, 0, 8};
    game.bend = [&] { game.BendToTarget(); };
    if (skips) {
      game.StepBoth();
      // The skip comes after the tutorial's first step. It must take effect in the very next one,
      // and five more seconds must not launch a ball.
      pupil.skips = true;
      game.StepBoth();
      EXPECT_EQ(learned, 1);
      for (int step = 0; step < 100; ++step) game.StepBoth();
      EXPECT_EQ(game.state->BallsLaunched, 0);
    } else {
      game.PlayUntil(5);
      EXPECT_EQ(pupil.told.back(), "free_kick_tutorial_hit");  // the last goal is shown first
      for (int step = 0; step < 30; ++step) game.StepBoth();
      EXPECT_EQ(game.state->Score, 10);
      EXPECT_EQ(pupil.resolved, 5);
      EXPECT_EQ(pupil.told,
                (std::vector<std::string>{"free_kick_tutorial_step_1", "free_kick_tutorial_step_2",
                                          "free_kick_tutorial_step_3", "free_kick_tutorial_hit",
                                          "free_kick_tutorial_end"}));
    }
    // Finishing and skipping must both complete the tutorial and dispose of its view exactly once,
    // while the game still exists.
    EXPECT_EQ(learned, 1);
    EXPECT_EQ(pupil.ends, 1);
  }
}

}  // namespace
}  // namespace modes
