/*
 * Takes a ball of a bullseye game from the machine's shot to a hit result. The shot system
 * launches the idle ball while the machine is in game. When the ball is struck, the hit system
 * works out at once where and when it will land and which ring the target will have there; when
 * the player lets it pass, the no-stroke system writes a worthless result instead. Both take the
 * ball off BallsLeft and leave a BullseyeHitResult entity stamped with a future tick. Whoever
 * counts the score must wait for that tick.
 */
#include "match/bullseye/bullseye_ball_systems.h"

#include "match/bullseye/bullseye_ids.h"
#include "match/model/bullseye_hit_result_type.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/bullseye_balls_left_component.h"
#include "match/model/components/bullseye_machine_ball.h"
#include "match/model/components/bullseye_match_setup_component.h"
#include "match/model/components/bullseye_target_anim_component.h"
#include "match/model/components/bullseye_target_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/ball/ball_launch.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

using core::Vector2;
using core::Vector3;
using G = GameMatcher;
using S = GameStateMatcher;

BullseyeMachineShotSystem::BullseyeMachineShotSystem(Contexts& contexts,
                                                     std::shared_ptr<const GameplayConfig> config)
    : _contexts(contexts),
      _config(std::move(config)),
      _states(contexts.gameState.GetGroup(S::AllOf(S::Rules, S::BullseyeBallsLeft, S::Clock))),
      _machines(contexts.game.GetGroup(
          G::AllOf(G::BallMachine, G::InGame, G::Player, G::Position, G::BullseyeMachineBall))),
      _idleBalls(contexts.game.GetGroup(G::Ball.NoneOf(G::InGame))),
      _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

// The groups do the gating: the machine must be in game and the ball must not be. Taking the ball
// out of game is therefore what permits the next shot.
void BullseyeMachineShotSystem::Execute() {
  GameStateEntity* state = _states.GetSingleEntity();
  GameEntity *machine = _machines.GetSingleEntity(), *ball = _idleBalls.GetSingleEntity();
  if (state && machine && ball) Shoot(*machine, *ball, *state);
}

void BullseyeMachineShotSystem::Shoot(GameEntity& machine, GameEntity& ball,
                                      const GameStateEntity& state) const {
  // The machine leaves the game with its last shot, not when that ball lands. With a BallCount of
  // 3, the shots leave 2, 1 and 0, and the third one takes it out.
  if (--machine.bullseyeMachineBall().BallCount <= 0) machine.isInGame(false);
  // An input that is still waiting is left to serve for this ball, so there are never two because
  // of this call.
  if (_receiveInputs.IsEmpty())
    _contexts.input.CreateEntity().AddReceiveBallInput(state.clock().Tick, kBullseyePlayer, ball.ball().Id);

  LaunchBall(_contexts, ball, machine, {0, 3, -30}, *state.rules().Rules, *_config);
  GameEntity& launch = _contexts.game.CreateEntity();
  launch.isBallMachineLaunch(true);
  launch.isFixedLateDestroy(true);
}

BullseyeBallHitResultSystem::BullseyeBallHitResultSystem(Contexts& contexts)
    : _contexts(contexts),
      _states(contexts.gameState.GetGroup(
          S::AllOf(S::Rules, S::BullseyeBallsLeft, S::BullseyeMatchSetup, S::Clock))),
      _collisions(contexts.game.GetGroup(G::StrokeCollision)),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::InGame, G::FlightState))),
      _targets(contexts.game.GetGroup(G::AllOf(G::BullseyeTarget, G::BullseyeTargetAnim, G::InGame))) {}

void BullseyeBallHitResultSystem::Execute() {
  GameStateEntity* state = _states.GetSingleEntity();
  const GameEntity *ball = _balls.GetSingleEntity(), *target = _targets.GetSingleEntity();
  if (!_collisions.IsEmpty() && state && ball && target) Judge(*state, *ball, *target);
}

void BullseyeBallHitResultSystem::Judge(GameStateEntity& state, const GameEntity& ball,
                                        const GameEntity& target) const {
  using enum BullseyeHitTargetType;
  constexpr float tolerance = 0.1f;  // metres
  // Counted at the stroke, before the ball lands, so a turn that is set up again in the meantime
  // doesn't hand this ball out twice.
  --state.bullseyeBallsLeft().BallsLeft;

  const float step = _contexts.time.FixedStep;
  const NewRudaraBallTrajectory& flight = ball.flightState().Trajectory();
  const float bounceTime = flight.TimeTillNthBounce(1);
  const Vector3 bounce = flight.PositionAtTime(bounceTime);
  const Vector2 landing(bounce.x, bounce.z);
  // The bounce time is measured along the flight, so the part already flown is taken off before it
  // is added to the match's clock. At a step of 0.02 s, tick 300 is 6 s; a bounce at 1.51 s with
  // 0.1 s flown gives a landing at 7.41 s.
  const float landTime =
      static_cast<float>(state.clock().Tick) * step + bounceTime - ball.ball().ParametricTime;
  const float distance = (landing - TargetPositionAtTime(landTime, target.bullseyeTargetAnim())).Magnitude();

  // The rings are tested from the inside out, each widened by the tolerance, so the best one that
  // fits wins: with RadiusA 1, a distance of 1.05 is still TargetA. Outside the singles court the
  // ball hits nothing, however close to the target it lands.
  const BullseyeTargetComponent& rings = target.bullseyeTarget();
  BullseyeHitTargetType ring = NoHit;
  if (state.rules().Rules->CourtProperties().SinglesCourtRect().Encloses(
          {landing.x, landing.y, 0, 0}))  // lines belong to the court
    ring = distance <= rings.RadiusA + tolerance   ? TargetA
           : distance <= rings.RadiusB + tolerance ? TargetB
           : distance <= rings.RadiusC + tolerance ? TargetC
                                                   : NoHit;
  // The setup decides what a ring is worth. A ring worth 0 is reported as a miss, so Hit implies a
  // score other than 0.
  const int32_t score = state.bullseyeMatchSetup().Setup->GetScore(ring);
  const BullseyeHitResultType result = score != 0 ? BullseyeHitResultType::Hit : BullseyeHitResultType::Miss;
  // Measured from the edge of the outer ring, not from the centre: a ball 2.5 from the centre of a
  // target with RadiusC 2 misses by 0.5.
  const float missDistance = score != 0 ? 0 : distance - rings.RadiusC;
  // Rounded up to the first whole tick at or after the landing: 7.41 s at a step of 0.02 s is
  // 370.5, so tick 371.
  _contexts.game.CreateEntity().AddBullseyeHitResult(core::CeilToInt32(landTime / step), result, ring, score,
                                                     missDistance, landing);
  if (target.hasBullseyeTargetView())
    _contexts.game.CreateEntity().AddBullseyeHitResultFeedback(landTime, result, ring, score, missDistance,
                                                               landing);
}

Vector2 BullseyeBallHitResultSystem::TargetPositionAtTime(float time,
                                                          const BullseyeTargetAnimComponent& anim) {
  // The animation repeats, so only the time within the current round trip matters. With a
  // TimeTotal of 4, time 10 becomes 2; on a way that lasts from 1 to 3 this is halfway, and half
  // of KeyDir is added to KeyPos.
  time = anim.TimeTotal > 0 ? std::fmod(time, anim.TimeTotal) : 0;
  for (size_t i = 0; i < anim.KeyPos.size(); ++i) {
    const float start = anim.KeyTimeStart[i], end = anim.KeyTimeEnd[i];
    // A way of no duration can't pass this test, which also keeps the division below from dividing
    // by zero.
    if (time >= start && time < end)
      return anim.KeyPos[i] + anim.KeyDir[i] * ((time - start) / (end - start));
  }
  return anim.KeyPos.front();  // the target doesn't move
}

BullseyeNoStrokeHitResultSystem::BullseyeNoStrokeHitResultSystem(Contexts& contexts)
    : _contexts(contexts),
      _states(contexts.gameState.GetGroup(
          S::AllOf(S::BullseyeMatchSetup, S::BullseyeBallsLeft, S::BullseyeStateRoundRunning, S::Clock))),
      _results(contexts.game.GetGroup(G::BullseyeHitResult)),
      _targetViews(contexts.game.GetGroup(G::BullseyeTargetView)),
      _noStrokes(contexts.input.GetGroup(InputMatcher::NoStrokeInput)) {}

void BullseyeNoStrokeHitResultSystem::Execute() {
  // A result that is still waiting belongs to the ball in play, whether it was struck or already
  // given up.
  if (_noStrokes.IsEmpty() || !_results.IsEmpty()) return;  // each ball counts once
  for (GameStateEntity& state : _states) {
    --state.bullseyeBallsLeft().BallsLeft;
    const float step = _contexts.time.FixedStep;
    // The result falls due half a second from now, rounded up to whole ticks: 13 ticks at a step
    // of 0.04 s.
    const int32_t tick = state.clock().Tick + core::CeilToInt32(0.5f / step);
    constexpr auto result = BullseyeHitResultType::NoStroke;
    // The ring carries no meaning here. The result type and the score of 0 are what make the ball
    // worthless.
    constexpr auto ring = BullseyeHitTargetType::TargetC;
    _contexts.game.CreateEntity().AddBullseyeHitResult(tick, result, ring, 0, 0, {});
    if (!_targetViews.IsEmpty())
      _contexts.game.CreateEntity().AddBullseyeHitResultFeedback(static_cast<float>(tick) * step, result,
                                                                 ring, 0, 0, {});
  }
}

void RegisterBullseyeBallSystems(SystemRegistry& registry) {
  AddSystems<BullseyeMachineShotSystem, BullseyeBallHitResultSystem, BullseyeNoStrokeHitResultSystem,
             BullseyeInboundsUpdateSystem>(registry);
}

}  // namespace match
