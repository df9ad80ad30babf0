/*
 * Plays the chapter in which the player has to win two points against the coach. Play is the
 * script: it swaps the ball machine for the coach behind a dark screen, then prepares and plays
 * points until enough are won. While a point is running, OnStep makes the coach serve, run and
 * return by creating the same kinds of input that the match simulation reads. Result watches the
 * ball for the end of the point. The running flag links the two sides, so the coach acts only
 * between the serve and the decision.
 */
#include "modes/tutorial/coach_match_chapter.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/scene_object.h"
#include "match/ecs/remove_present.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_machine_visual_component.h"
#include "match/model/components/ball_physics_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/practice/ball_machine.h"
#include "modes/practice/ground_targets.h"
#include "modes/tutorial/lesson_screen.h"
#include "modes/tutorial/rolling_balls.h"
#include "presentation/ball/ball_physics.h"

namespace modes {

using analytics::RudaraAnalytics;
using core::Vector3;
using match::GameEntity;
using CoachMatcher = match::GameMatcher;

core::Task<> CoachMatchChapter::Play() {
  constexpr int32_t pointsToWin = 2, ballScore = 90;
  constexpr float afterPoint = 2;  // seconds; after a missed ball, the next one comes at once
  ILessonScreen& screen = *_court.Screen;
  OverrideBallScore(ballScore);
  Report(&RudaraAnalytics::OnboardingV2_Gameplay_CoachTwoPointsPopup);
  const core::Task<> challenge = screen.Say("tutorial_v2_beginner_match_intro");
  co_await challenge;
  const core::Task<> dark = screen.FadeOut();
  co_await dark;
  Report(&RudaraAnalytics::OnboardingV2_Gameplay_TwoPointsStart);
  // The swap and the first placing of both players happen while the screen is dark, so the player
  // doesn't see them jump.
  ReplaceMachineWithCoach();
  _court.Targets->Show(
      FullMissesGroundTargetFactory(FullMissesGroundTargetFactory::Court::Trigger).GenerateNextTarget());
  PreparePoint();
  const core::Task<> bright = screen.FadeIn();
  co_await bright;

  screen.ShowGoal("tutorial_v2_beginner_match_objective", pointsToWin);
  // Only won points count, so a lost one is simply played again and the loop can take any number
  // of rounds.
  for (int32_t points = 0; points < pointsToWin;) {
    PreparePoint();
    const bool isWon = co_await PlayPoint();
    if (isWon) screen.ShowScore(++points);
    co_await LetRoll(Player().isMissedStroke() ? 0 : afterPoint);
    screen.ShowHowToSwipe(false);  // a slow stroke may have shown it
  }
  _court.Targets->FadeAway();
  Report(&RudaraAnalytics::OnboardingV2_Gameplay_TwoPointsEnd);
}

// The machine is hidden, not destroyed; its visual is a separate object and has to be switched off
// as well.
void CoachMatchChapter::ReplaceMachineWithCoach() const {
  for (GameEntity& machine : _court.Contexts.game.GetGroup(CoachMatcher::BallMachine)) {
    machine.isInvisible(true);
    if (machine.hasBallMachineVisual()) machine.ballMachineVisual().Visual->GetObject().SetActive(false);
  }
  ShowCoach();
}

// Puts everything back to the state before a serve, whatever the last point left behind. The
// player stands at z -12 and the coach at z 12, on opposite sides of the net.
void CoachMatchChapter::PreparePoint() {
  _returned = 0;
  GameEntity &player = Player(), &coach = Coach(), &ball = Ball();
  for (GameEntity* one : {&player, &coach}) {
    Release(*one);
    one->isLockedMovement(false);
  }
  player.ReplacePosition(Vector3{2, 0, -12});
  player.isLockedMoveInput(true);
  coach.ReplacePosition(Vector3{-1, 0, 12});
  // What remains of an earlier serve must go, because Serve decides by these components whether to
  // throw or to strike.
  ecs::RemoveIfPresent(coach, {CoachMatcher::Server, CoachMatcher::Serving, CoachMatcher::ServeIdle,
                               CoachMatcher::ThrowAnimation});
  ball.isInGame(false);
  ball.isPhysics(false);
  ball.isInvisible(true);
  if (ball.hasBallPhysics()) ball.ballPhysics().Value->DisablePhysics();
  // Without flight state and owner, Result can't judge the new point by the ball of the last one.
  ecs::RemoveIfPresent(ball, {CoachMatcher::Serving, CoachMatcher::Owner, CoachMatcher::ExpectedReceiver,
                              CoachMatcher::FlightState, CoachMatcher::StrokeContact});
}

core::Task<bool> CoachMatchChapter::PlayPoint() {
  constexpr float untilServe = 1;  // seconds
  co_await Wait(untilServe);
  // Making the coach the server is what sets off Serve, once the flag below lets OnStep go on.
  Coach().ReplaceServer(0);
  _isRunning = true;
  std::optional<bool> result;
  while (!result) {
    co_await NextStep();
    result = Result();
  }
  // Must be off before the ball rolls, as OnStep would otherwise make the ball visible again after
  // LetRoll has hidden it.
  _isRunning = false;
  co_return *result;
}

// Lets the ball fly on until it lands, and then roll and stay on the court.
core::Task<> CoachMatchChapter::LetRoll(float seconds) {
  GameEntity& ball = Ball();
  bool rolls = false;
  // Runs once more than it waits: with 0 seconds the body runs a single time, starts the roll and
  // returns without waiting.
  for (int32_t left = Ticks(seconds); left >= 0; --left) {
    const bool hasLanded =
        ball.warpedParametricTime().ParametricTime > ball.flightState().Trajectory().TimeTillNthBounce(1);
    // The last pass starts the roll even if the ball hasn't landed, so each call hands the ball
    // over exactly once.
    if (!rolls && (hasLanded || left == 0)) {
      rolls = true;
      _court.Balls->Follow(ball);
      ball.isInvisible(true);
    }
    if (left > 0) co_await NextStep();
  }
}

// Returns true if the player has won the point, or nullopt while it goes on. A good ball wins if nobody
// reaches it, a bad one loses as it lands.
std::optional<bool> CoachMatchChapter::Result() const {
  const GameEntity& ball = Ball();
  // Before the serve is struck there is nothing to judge, and the ball may lack the components
  // read below.
  if (!ball.hasFlightState() || ball.hasServing() || !ball.hasOwner()) return std::nullopt;
  const bool isPlayers = HasStruckLast(Player()), isGood = ball.isValidTrajectory() && ball.isLandInbounds();
  const GameEntity& receiver = isPlayers ? Coach() : Player();
  const bool isOver =
      isGood ? receiver.isMissedStroke() || receiver.isGiveUp() || receiver.isFlyBy()
             : ball.ball().ParametricTime >= ball.flightState().Trajectory().TimeTillNthBounce(1);
  // The player wins with a good ball of their own or a bad one of the coach: true == true and
  // false == false. If the player's ball is bad or the coach's good one isn't reached, the two
  // differ and the point is lost.
  return isOver ? std::optional(isPlayers == isGood) : std::nullopt;
}

void CoachMatchChapter::OnStep() {
  constexpr float depth = 12;  // the coach may come up to the net
  GameEntity &player = Player(), &coach = Coach();
  // Done on every step, even between points, so the coach's area keeps this depth.
  for (match::GameStateEntity& area : _court.Contexts.gameState.GetEntitiesWithWalkArea(coach.player().Id))
    area.rect().Value.height = depth;
  if (!_isRunning) return;
  Ball().isInvisible(false);  // targets hide balls that have landed, but play goes on
  RateSwipe();
  // The player can move freely only after their own stroke; while the coach's ball is coming, move
  // input is locked.
  player.isLockedMoveInput(!HasStruckLast(player));
  Serve();
  Receive();
  // The coach answers on the very tick planned for the stroke, and not if a stroke is already
  // under way.
  if (coach.hasReceiver() && coach.hasStrokeContact() && !coach.hasStroking() &&
      coach.clock().Tick == coach.strokeContact().StrokeTick)
    Return();
}

// Goes through two stages over several steps: it asks for the throw until the coach is serving,
// then strikes on the tick of contact. The serve flies towards negative z, to the player's side.
void CoachMatchChapter::Serve() {
  const GameEntity& coach = Coach();
  if (!coach.hasServer() || coach.hasStroking()) return;
  const int32_t now = coach.clock().Tick;
  if (!coach.hasServing())
    _court.Contexts.input.CreateEntity().AddThrowInput(now, coach.player().Id);
  else if (coach.hasStrokeContact() && now == coach.strokeContact().StrokeTick)
    Strike({2, 4, -16}, {2, 0, -4});
}

void CoachMatchChapter::Receive() const {
  const GameEntity &coach = Coach(), &ball = Ball();
  const bool isStruck = !_court.Contexts.game.GetGroup(CoachMatcher::StrokeCollision).IsEmpty();
  // Asks the coach to run for the ball only after a stroke that wasn't the coach's own.
  if (isStruck && ball.isInGame() && ball.hasFlightState() && !HasStruckLast(coach))
    _court.Contexts.input.CreateEntity().AddReceiveBallInput(coach.clock().Tick, coach.player().Id,
                                                             ball.ball().Id);
}

// Decides on the tick of contact whether the coach plays the ball or lets it go, and where it is
// sent.
void CoachMatchChapter::Return() {
  constexpr int32_t most = 2;                // how many balls the coach returns in a point
  constexpr float far = 1.45f, deep = 4.5f;  // the coach gives up on balls this far away
  GameEntity& coach = Coach();
  // Both conditions must hold: running from x -1 to 1 is 2 wide and too far at z 5, but not at z
  // 4, closer to the net.
  const bool isFar =
      coach.hasMovement() &&
      std::abs(coach.movement().ParametricInitialPosition.x - coach.movement().TargetPosition.x) > far &&
      coach.movement().TargetPosition.z >= deep;
  if (!Ball().isLandInbounds() || _returned >= most || isFar) {
    // The miss is what Result looks for in a receiver, so a good ball of the player wins the point
    // here.
    coach.isMissedStroke(true);
    coach.RemoveStrokeContact();
    return;
  }
  ++_returned;
  const GameEntity& player = Player();
  // Aims at where the player is heading, or stands if not moving, so that the ball can be reached.
  const Vector3 aim = player.hasMovement() ? player.movement().TargetPosition : player.position().Position;
  // Keeps the target within fixed limits on the player's side: an aim of x 5, z -12 becomes x 3.8,
  // z -11.
  const Vector3 target{std::clamp(aim.x, -3.8f, 3.8f), aim.y, std::clamp(aim.z, -11.f, -2.f)};
  const Vector3 from = Ball().strokeContact().StrokePoint;
  const float dx = target.x - from.x, dz = target.z - from.z, way = std::hypot(dx, dz);
  const bool isBehindBaseline = from.z > 11, isShort = target.z >= -4;
  const float up = (isBehindBaseline ? 4.5f : 4.f) + (isShort ? 0.5f : 0.f);
  const float depth = isBehindBaseline ? (isShort ? 1.2f : 1.f) : (way > 4 ? 1.f : 0.9f);
  // From x 0, z 12 to x 1, z -10, the ball is struck behind the baseline and isn't short, so up is
  // 4.5 and depth 1, and the velocity is 0.8, 4.5, -22.
  Strike({0.8f * dx, up, depth * dz}, target);
}

// Writes the coach's stroke as an input under the coach's id, as if it had been swiped. The ball
// needs a stroke contact, because the direction runs from that point to the target, with height
// left out.
void CoachMatchChapter::Strike(Vector3 velocity, Vector3 target) const {
  const GameEntity &coach = Coach(), &ball = Ball();
  const Vector3 from = ball.strokeContact().StrokePoint;
  match::StrokeInputComponent stroke;
  stroke.SimulationTick = coach.clock().Tick;
  stroke.OwnerId = coach.player().Id;
  stroke.BallId = ball.ball().Id;
  stroke.InitialVelocity = velocity;
  stroke.TargetPosition = target;
  stroke.SwipeNormalizedSpeed = 0.8f;
  stroke.SwipeDirection = Vector3{target.x - from.x, 0, target.z - from.z}.Normalized();
  stroke.SwipeLength = 1000;
  stroke.SwipeSpeed = 0.05f;
  _court.Contexts.input.CreateEntity().AddStrokeInput(stroke.SimulationTick, stroke.OwnerId, stroke);
}

void CoachMatchChapter::RateSwipe() const {
  constexpr float slow = 0.7f;
  const int32_t id = Player().player().Id;
  // Looks up strokes by the player's id, so those that Strike creates for the coach aren't rated.
  // A speed of exactly 0.7 still counts as slow.
  for (const match::InputEntity& input : _court.Contexts.input.GetEntitiesWithStrokeInput(id))
    _court.Screen->RateSwipe(input.strokeInput().SwipeNormalizedSpeed > slow);
}

}  // namespace modes
