/*
 * Teaches the player to move: first they are walked from side to side between strokes, then they
 * tap the place to go to, and at last they may run after their own strokes. Play tells this in
 * order and steers the steps in between through two fields: `_freedom` decides how OnStep locks
 * movement, and `_reach` how strokes look. OnStep applies both in each step before the waiting
 * code resumes. Walk and ChoosePlace change the freedom for as long as they take and then restore
 * it.
 */
#include "modes/tutorial/running_chapter.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/tap_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/rules/input/i_court_view.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/config/tutorial_properties.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/ground_targets.h"
#include "modes/tutorial/lesson_screen.h"

namespace modes {

using analytics::RudaraAnalytics;
using core::Vector3;
using match::GameEntity;

static constexpr match::TutorialProperties kShots;
static constexpr float kNear = 0.1f;  // in metres: this close, the player has arrived

// Leaves out the height, so a position above the ground can be compared with a point on it.
static float DistanceOnGround(Vector3 a, Vector3 b) {
  return core::Distance(core::Vector2{a.x, a.z}, core::Vector2{b.x, b.z});
}

// The rectangle lies on the ground, so its y is the court's z.
float RunningChapter::Baseline() const { return Rules().GetRallyInboundsRect(match::Team::B).YMin(); }

core::Task<> RunningChapter::Play() {
  Player().isLockedMoveInput(true);
  OverrideBallScore(85);
  Report(&RudaraAnalytics::OnboardingV2_Gameplay_CoachDifficultShotsPopup);
  const core::Task<> explanation = _court.Screen->Say("tutorial_v2_tap_to_move_intro");
  co_await explanation;
  Report(&RudaraAnalytics::OnboardingV2_Gameplay_DifficultShotsStart);
  _court.Targets->Show(
      FullMissesGroundTargetFactory(FullMissesGroundTargetFactory::Court::Invisible).GenerateNextTarget());

  co_await ReturnFromSideToSide();

  constexpr float beforeHeWalks = 0.25f;  // seconds
  const Vector3 middle{0, 0, Baseline()}, right{4, 0, -12}, left{-4, 0, -12};
  // ShowReach reads this in the steps during PlayBall, so it has to be set before the ball is
  // thrown.
  _reach = match::StrokeType::SuperFar;
  co_await PlayBall(kShots.tapToMoveStep3ShotRight, 1);
  co_await Wait(beforeHeWalks);
  co_await Walk(right);
  const Place fromRight{middle, {2, 10, -27}, {24, 0, 0}, 0.5f};
  Report(&RudaraAnalytics::OnboardingV2_Gameplay_CoachMovementPopup);
  co_await ChoosePlace(fromRight, "tutorial_v2_tap_to_move_reposition",
                       &RudaraAnalytics::OnboardingV2_Gameplay_MovementTutorialStart);
  // With None, ShowReach leaves strokes as they are.
  _reach = match::StrokeType::None;
  co_await PlayBall(kShots.tapToMoveStep3ShotAtPlayer, 0.54f);
  _reach = match::StrokeType::SuperFar;
  co_await PlayBall(kShots.tapToMoveStep3ShotLeft, 1);
  co_await Wait(beforeHeWalks);
  co_await Walk(left);
  const Place fromLeft{middle, {-6, 10, -28}, {20, 15, 0}, 0.5f};
  co_await ChoosePlace(fromLeft, "");

  co_await ReturnEverywhere();
  _court.Targets->FadeAway();
}

core::Task<> RunningChapter::ReturnFromSideToSide() {
  constexpr int32_t goal = 2, enough = 8;  // hits in a row; balls after which the player goes on in any case
  const auto corner = [this](float side) {
    return Vector3{side * kShots.tapToMoveStep2PlayerMovePositionX, 0, Baseline()};
  };
  float side = -1;
  co_await Walk(corner(side));
  // `side` changes after each ball, so the loop can end only after an even number of balls, with
  // the player sent to the corner where they began. Hits on balls 1 and 2 end it; hits on balls 2
  // and 3 need a fourth ball, and if that one isn't a hit, the count starts again from 0.
  for (int32_t ball = 0, hits = 0; ball < enough && (hits < goal || side > 0); ++ball) {
    // The sign of x is opposite to that in `corner`: with `side` = -1 the corner lies at
    // -tapToMoveStep2PlayerMovePositionX and the ball goes to +tapToMoveStep2ShotXDistance.
    const Vector3 across{-side * kShots.tapToMoveStep2ShotXDistance, 0,
                         -kShots.tapToMoveStep2ShotDistanceFromNet};
    _reach = side > 0 ? match::StrokeType::Far : match::StrokeType::None;
    const Outcome outcome = co_await PlayBall(across, 1);
    // A ball that lands out breaks the row just as a missed one does.
    hits = outcome == Outcome::Scored ? hits + 1 : 0;
    side = -side;
    co_await Walk(corner(side));
    // Walk returns once the movement is gone, wherever that leaves the player, so arrival is
    // checked separately.
    if (DistanceOnGround(Player().position().Position, corner(side)) > kNear)
      Report(&RudaraAnalytics::OnboardingV2_Gameplay_PlayerFailedToMoveAfterStrongShot);
  }
}

// The balls are deep and short, on both sides. The player may now run after each stroke.
core::Task<> RunningChapter::ReturnEverywhere() {
  constexpr float untilThrow = 1.5f, untilCoachSpeaks = 0.25f, pause = 0.5f;  // seconds
  // Holds for the rest of the chapter, apart from the time spent in ChoosePlace.
  _freedom = Freedom::AfterOwnStroke;
  _reach = match::StrokeType::None;
  const std::array targets{kShots.tapToMoveStep3ShotSubStep0, kShots.tapToMoveStep3ShotSubStep1,
                           kShots.tapToMoveStep3ShotSubStep2, kShots.tapToMoveStep3ShotSubStep3};
  for (size_t ball = 0; ball < targets.size(); ++ball) {
    if (ball > 0) co_await Wait(pause);
    co_await PlayBall(targets[ball], untilThrow);
    // The coach speaks only after a ball that flew by. The flag has to be read before ChoosePlace,
    // whose Release clears it.
    if (!Player().isFlyBy()) continue;
    co_await Wait(untilCoachSpeaks);
    const Place closer{{0, 0, -7}, {0, 8, -25}, {24, 0, 0}, 4.5f};
    co_await ChoosePlace(closer, "tutorial_v2_tap_to_move_reposition");
  }
}

// Makes strokes look as if the player had to run for the ball. While operators run a test of these
// animations, strokes look at ease instead.
void RunningChapter::ShowReach(GameEntity& player) const {
  using enum match::StrokeType;
  if (_reach == None || !player.hasStrokeContact()) return;
  match::StrokeType& type = player.strokeContact().StrokeType;
  if (!IsGround(type) || IsBody(type)) return;
  const bool isAtEase =
      _court.Config->Configuration.RemoteConfiguration().TutorialBasicAnimationTestConfiguration.Enabled;
  // Clears the four distance flags and sets one, and keeps the other bits of the type: a stroke
  // marked Close becomes SuperFar if that is `_reach`. Doing so again in the next step changes
  // nothing.
  type = (type & ~(Close | Optimal | Far | SuperFar)) | (isAtEase ? Optimal : _reach);
}

// The player stays where they have struck, and runs once the machine's ball flies.
void RunningChapter::OnStep() {
  GameEntity& player = Player();
  ShowReach(player);
  const bool hasStruck = HasStruckLast(player);
  switch (_freedom) {
    case Freedom::None:
      // Written in every step, so a lock set elsewhere lasts only until the next one. Walk
      // therefore has to change `_freedom` before it adds a movement, or this case would remove it
      // while the ball is still the player's.
      player.isLockedMovement(hasStruck);
      if (hasStruck && player.hasMovement()) player.RemoveMovement();
      return;
    case Freedom::Walks: return;
    // Only the input follows the stroke here; isLockedMovement keeps the value it had.
    case Freedom::AfterOwnStroke: player.isLockedMoveInput(!hasStruck);
  }
}

core::Task<RunningChapter::Outcome> RunningChapter::PlayBall(Vector3 target, float delay) {
  const GameEntity& player = Player();
  const GameEntity& machine = _court.Contexts.game.GetGroup(match::GameMatcher::BallMachine).Single();
  const Vector3 from = machine.position().Position + machine.ballMachine().SpawnPoint;
  // The flight time is the mean of the two limits, and the velocity is worked out from it, so that
  // the ball gets from the machine's spawn point to `target`.
  Throw(_court.Config->TrajectoryMath->GetWorldSpaceInitialVelocity(
            *_court.Config->WorldConstants, from, target, (kShots.minTimeToLand + kShots.maxTimeToLand) / 2),
        delay);
  // Two steps more than the delay, so that the checks below don't take the previous ball for this
  // one.
  co_await Wait(delay + 2 * _court.Contexts.time.FixedStep);
  for (;;) {
    co_await NextStep();
    // Asked before the checks for a miss, so a ball of the player's that lands in this step counts
    // as Scored or Out.
    if (RollIfLanded()) co_return Ball().isLandInbounds() ? Outcome::Scored : Outcome::Out;
    if (player.isMissedStroke()) co_return Outcome::Missed;
    const GameEntity& ball = Ball();
    // Without this, a ball that neither lands nor counts as a missed stroke would keep the caller
    // waiting.
    if (!ball.hasFlightState() ||
        ball.ball().ParametricTime >= ball.flightState().Trajectory().TimeTillBallOutOfGame())
      co_return Outcome::Missed;
  }
}

core::Task<> RunningChapter::Walk(Vector3 to) {
  constexpr float pace = 4;
  GameEntity& player = Player();
  const Freedom before = std::exchange(_freedom, Freedom::Walks);
  Release(player);
  player.isLockedMovement(false);
  // Whoever is within 0.1 m stays put, and the walk ends without waiting for a step. Otherwise
  // Release has already removed any old Movement, so a new one can be added.
  if (DistanceOnGround(player.position().Position, to) > kNear) {
    player.isJogging(true);
    player.AddMovement(player.position().Position, 0, to, pace);
    while (player.hasMovement()) co_await NextStep();
    player.isJogging(false);
  }
  _freedom = before;
}

// The tap only starts the run. Release ends what the player was doing, and the camera shows the
// place until it is tapped.
core::Task<> RunningChapter::ChoosePlace(Place place, std::string_view text, Event chosen) {
  ILessonScreen& screen = *_court.Screen;
  GameEntity& player = Player();
  Release(player);
  screen.PointAt(place.At, text);
  screen.LookFrom(place.CameraPosition, place.CameraAngles);
  co_await WaitForTap(place.At);
  if (chosen) Report(chosen);
  screen.StopPointing();
  screen.ResetCamera();

  const Freedom before = std::exchange(_freedom, Freedom::Walks);
  player.isLockedMovement(false);
  player.isLockedMoveInput(false);
  // Sends the player to the place itself, not to the tapped spot, which may be up to 1 m away.
  _court.Contexts.input.CreateEntity().AddMoveInput(player.clock().Tick, player.player().Id, place.At);
  // Leaves time for the input to become a Movement; the loop below would otherwise find none and
  // end at once.
  co_await Wait(0.2f);
  // A Reach of 0.5 waits until the player is almost there, while 4.5 lets the story go on during
  // the run. It also ends if the movement stops early.
  while (player.hasMovement() && DistanceOnGround(player.position().Position, place.At) > place.Reach)
    co_await NextStep();
  player.isLockedMoveInput(true);
  _freedom = before;
}

core::Task<> RunningChapter::WaitForTap(Vector3 place) {
  constexpr float sight = 100, near = 1;  // metres
  const match::ICourtView& view = *_court.View;
  for (;;) {
    co_await NextStep();
    for (const match::InputEntity& input : _court.Contexts.input.GetGroup(match::InputMatcher::Tap)) {
      const Vector3 tap = input.tap().Position;
      // Taps are in screen coordinates, so a ray finds the point on the ground. A tap that meets
      // no ground within 100 m is ignored, as is one more than 1 m from the place, and the wait
      // goes on.
      const auto ground = view.PickGround(view.ScreenPointToRay({tap.x, tap.y}), sight);
      if (ground && DistanceOnGround(*ground, place) <= near) co_return;
    }
  }
}

}  // namespace modes
