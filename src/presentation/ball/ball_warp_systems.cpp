#include "presentation/ball/ball_warp_systems.h"

#include "engine/core/numbers.h"
#include "engine/core/time.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/estimated_stroke_contact_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/team_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace presentation {

using match::GameEntity;
using match::WarpedParametricTimeComponent;
using G = match::GameMatcher;

namespace {

// Returns how many seconds of its flight the ball covers in one step.
float FlightTimePerStep(const GameEntity& ball, const match::Contexts& contexts) {
  return ball.flightState().BallPower() * contexts.ScaledFixedStep();
}

void Show(WarpedParametricTimeComponent& warped, float seen, float next) {
  warped.LastFrameParametricTime = warped.ParametricTime;
  warped.ParametricTime = seen;
  warped.NextFrameParametricTime = next;
}

// Returns the flight time at which the ball was last shown. If that is too far ahead of `now`, it belongs to
// another flight, and the ball starts anew. `lead` is how much further ahead the ball may be, because it has
// to reach the racket in time.
float Seen(const WarpedParametricTimeComponent& warped, float now, float lead = 0) {
  constexpr float mostAhead = 0.15f;  // an opponent's stroke is known late
  const float seen = warped.NextFrameParametricTime;
  if (seen <= now + mostAhead + std::max(lead, 0.f)) return seen;
  return now < mostAhead ? 0 : now;
}

// Moves the shown ball on from where it was last seen. If that isn't where the ball should be at `now`, the
// difference shrinks step by step. Such differences arise because the time curve may change during a flight,
// and because an opponent's stroke is known one step late.
void Advance(WarpedParametricTimeComponent& warped, float seen, float now, float next) {
  // The share of the difference that stays in each step, and the highest pace, as a multiple of the ball's
  // own.
  constexpr float kept = 0.8f, fastest = 2;
  Show(warped, seen, core::Clamp(next + (seen - now) * kept, seen, seen + (next - now) * fastest));
}

// Moves the ball evenly to the contact point, where it meets the racket. Until the player swings, the ball
// slows down more and more. If it was shown beyond the racket, it comes back. After a gap in the network,
// this client learns of the flight late, and the ball hurries to arrive in time.
void FlyToRacket(WarpedParametricTimeComponent& warped, float now, float timePerStep, float contact,
                 const GameEntity& player, int32_t strokeTick) {
  constexpr int32_t swing = 2;
  const int32_t tick = player.clock().Tick, late = DisplayDelayTicks(player);
  const int32_t hit = late + (player.hasStroking() ? player.stroking().CollisionTick
                                                   : std::max(strokeTick, tick + 1 - late) + swing);
  const float seen = Seen(warped, now, contact - now - timePerStep * float(hit - tick));
  Show(warped, seen, seen + std::max((contact - seen) / float(std::max(hit - tick, 1)), -timePerStep));
}

float Tolerance(const GameEntity& ball, const match::GameplayRemoteConfig& remoteConfig, float step) {
  return match::GameplayParameters::StrokeToleranceForEntity(ball, remoteConfig, step);
}

}  // namespace

BallWarpParametricTimeSystem::BallWarpParametricTimeSystem(
    match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
    std::shared_ptr<const match::GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _config(std::move(config)),
      _remoteConfig(std::move(remoteConfig)),
      _receivers(contexts.game.GetGroup(G::Receiver)),
      _stroking(contexts.game.GetGroup(G::Stroking)),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::WarpedParametricTime, G::FlightState, G::Owner))) {}

void BallWarpParametricTimeSystem::Execute() {
  for (GameEntity& ball : _balls) Warp(ball);
}

void BallWarpParametricTimeSystem::Warp(GameEntity& ball) {
  const auto& curves = _config->BallVisualParameters;
  auto& warped = ball.warpedParametricTime();
  const float now = ball.ball().ParametricTime, timePerStep = FlightTimePerStep(ball, _contexts),
              next = now + timePerStep;
  const float seen = Seen(warped, now);
  if (!ball.isInGame() && !ball.hasEstimatedStrokeContact()) return Advance(warped, seen, now, next);

  const float freeze = ArrivalTime(ball);
  bool isReceived = false;
  for (const GameEntity& receiver : _receivers) {
    // After a gap in the network, a player may still count as the receiver of the ball that they have struck.
    if (receiver.player().Id == ball.owner().Id) continue;
    WarpForReceiver(ball, receiver, freeze);
    isReceived = true;
  }
  if (isReceived) return;
  for (const GameEntity& player : _stroking) {
    if (player.player().Id == ball.owner().Id) continue;
    if (player.hasStrokeContact()) return WarpForReceiver(ball, player, freeze);
    // The opponent has struck, but the ball's new flight isn't known yet: the ball slows down on its old one.
    const float last = warped.NextFrameParametricTime;
    return Show(warped, last, last + std::max(last - warped.ParametricTime, 0.f) / 2);
  }
  // The ball is slower from the start, so that the opponent's stroke is known when the ball reaches them.
  const float pace = ball.isLocal() && freeze > 0 ? freeze / (freeze + _wait * timePerStep) : 1;
  warped.ParametricTimeOffset = now * pace;
  _behind = now - now * pace;
  Advance(warped, seen, curves.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(now * pace, freeze),
          curves.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(next * pace, freeze));
}

void BallWarpParametricTimeSystem::WarpForReceiver(GameEntity& ball, const GameEntity& receiver,
                                                   float freeze) {
  const auto& curves = _config->BallVisualParameters;
  auto& warped = ball.warpedParametricTime();
  const float now = ball.ball().ParametricTime, timePerStep = FlightTimePerStep(ball, _contexts),
              next = now + timePerStep;
  const float seen = Seen(warped, now);
  if (!receiver.hasStrokeContact()) {
    // The ball goes on from where it was shown when this player became its receiver.
    const float received = warped.ParametricTimeOffset;
    const float delay = _behind + received -
                        curves.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(received, freeze);
    return Advance(warped, seen, now - delay, next - delay);
  }
  const float contact = float(receiver.strokeContact().TicksFromInitialPosition) * timePerStep;
  if (receiver.isMissedStroke()) {
    const float tolerance = (ball.isLocal() ? 0 : _remoteConfig->ReceiveLatencyTolerance) +
                            Tolerance(ball, *_remoteConfig, _contexts.time.FixedStep);
    const auto after = [&](float time) {
      return curves.TranslatedBallParametricVisualTimeWithLatencyAfterReceive(
          time, warped.ParametricTimeOffset, warped.StrokeMissOffset, freeze, contact, tolerance);
    };
    return Advance(warped, seen, after(now), after(next));
  }
  warped.StrokeMissOffset = now;
  if (receiver.isRemote() && receiver.hasStroking())
    _wait = std::max(
        (now - contact) / timePerStep + float(receiver.stroking().CollisionTick - receiver.clock().Tick),
        0.f);
  FlyToRacket(warped, now, timePerStep, contact, receiver, receiver.strokeContact().StrokeTick);
}

// Returns the flight time at which the ball reaches its receiver.
float BallWarpParametricTimeSystem::ArrivalTime(const GameEntity& ball) const {
  float freeze = 0;
  const GameEntity& striker = _contexts.game.GetEntitiesWithPlayer(ball.owner().Id).Single();
  for (const GameEntity& receiver : _contexts.game.GetEntitiesWithTeam(striker.team().GetOpponentTeam()))
    freeze = GetFreezeReceiverParametricTime(ball, receiver);
  return freeze;
}

float BallWarpParametricTimeSystem::GetFreezeReceiverParametricTime(const GameEntity& ball,
                                                                    const GameEntity& receiver) const {
  const auto& trajectory = ball.flightState().Trajectory();
  const float beforeBounce = 0.9f * trajectory.TimeTillNthBounce(1);
  const bool isValid = ball.isValidTrajectory() || ball.isService();
  if (ball.hasEstimatedStrokeContact()) {
    const float contact =
        float(ball.estimatedStrokeContact().TicksFromInitialPosition) * FlightTimePerStep(ball, _contexts);
    return isValid ? contact : std::min(beforeBounce, contact);
  }
  if (!isValid) return beforeBounce;
  const float depth = receiver.hasMovement() ? receiver.movement().ParametricInitialPosition.z
                                             : receiver.position().Position.z;
  return trajectory.FreezeTimeForReceivePosition(depth, _remoteConfig->MaxTTL);
}

PracticeBallWarpParametricTimeSystem::PracticeBallWarpParametricTimeSystem(
    match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
    std::shared_ptr<const match::GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _config(std::move(config)),
      _remoteConfig(std::move(remoteConfig)),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::WarpedParametricTime))),
      _receivers(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Receiver, G::StrokeContact))),
      _beforeCollision(contexts.game.GetGroup(G::AllOf(G::LocalPlayer, G::Stroking).NoneOf(G::Stroked))) {}

void PracticeBallWarpParametricTimeSystem::Execute() {
  for (GameEntity& ball : _balls) Warp(ball);
}

void PracticeBallWarpParametricTimeSystem::Warp(GameEntity& ball) {
  auto& warped = ball.warpedParametricTime();
  const float now = ball.ball().ParametricTime, timePerStep = FlightTimePerStep(ball, _contexts),
              next = now + timePerStep;
  const float seen = Seen(warped, now);
  if (!ball.isInGame()) return Advance(warped, seen, now, next);
  if (ball.isLocal()) {
    Advance(warped, seen, now, next);
    warped.ParametricTimeOffset = warped.StrokeMissOffset = now;
    return;
  }
  const float tolerance =
      timePerStep / _contexts.time.FixedStep * Tolerance(ball, *_remoteConfig, _contexts.time.FixedStep);
  const auto warpFor = [&](const GameEntity& player, const match::StrokeContactComponent& stroke) {
    const float contact = float(stroke.TicksFromInitialPosition) * timePerStep;
    if (now <= contact + tolerance)
      return FlyToRacket(warped, now, timePerStep, contact, player, stroke.StrokeTick);
    const auto after = [&](float time) {
      return _config->BallVisualParameters.TranslatedBallParametricVisualTime(time, contact, tolerance);
    };
    Advance(warped, seen, after(now), after(next));
  };
  for (const GameEntity& receiver : _receivers) warpFor(receiver, receiver.strokeContact());
  if (!_receivers.IsEmpty()) return;
  if (!ball.hasStrokeContact() || _beforeCollision.IsEmpty()) return Advance(warped, seen, now, next);
  for (const GameEntity& player : _beforeCollision) warpFor(player, ball.strokeContact());
}

BallWarpResetSystem::BallWarpResetSystem(match::Contexts& contexts)
    : _contexts(contexts), _collisions(contexts.game.GetGroup(G::StrokeCollision)) {}

void BallWarpResetSystem::Execute() {
  for (const GameEntity& collision : _collisions)
    for (GameEntity& ball : _contexts.game.GetEntitiesWithBall(collision.strokeCollision().BallId)) {
      if (!ball.hasWarpedParametricTime()) continue;
      auto& warped = ball.warpedParametricTime();
      // The local player's own ball has been on its new flight for a step already.
      warped = {.NextFrameParametricTime = warped.NextFrameParametricTime,
                .StrokeMissOffset = warped.StrokeMissOffset};
    }
}

BallEstimateStrokeContactResetSystem::BallEstimateStrokeContactResetSystem(match::Contexts& contexts)
    : _estimated(contexts.game.GetGroup(G::AllOf(G::Ball, G::EstimatedStroke).NoneOf(G::Local))) {}

void BallEstimateStrokeContactResetSystem::Execute() {
  for (GameEntity& ball : _estimated) {
    ball.isEstimatedStroke(false);
    if (ball.hasEstimatedStrokeContact()) ball.RemoveEstimatedStrokeContact();
  }
}

int32_t DisplayDelayTicks(const GameEntity& player) { return player.isRemote() ? 1 : 0; }

bool LandsIn(const GameEntity& ball) { return ball.isValidTrajectory() || ball.isLandInbounds(); }

float ShownFlightTime(const GameEntity& ball, const match::Contexts& contexts) {
  const auto& warped = ball.warpedParametricTime();
  const float sinceStep = float(core::Time::Now() - core::Time::FixedNow());
  return core::Lerp(warped.ParametricTime, warped.NextFrameParametricTime,
                    sinceStep / contexts.time.FixedStep);
}

core::Vector3 ShownPosition(const GameEntity& ball, float time, float radius) {
  const auto& trajectory = ball.flightState().Trajectory();
  core::Vector3 position = trajectory.PositionAtTime(time) + core::Vector3::Up * radius;
  if (time > trajectory.TimeTillBallOutOfGame()) position.y = std::max(position.y, radius);
  return position;
}

core::Vector3 PositionAtStep(const GameEntity& ball) {
  return ShownPosition(ball, ball.warpedParametricTime().NextFrameParametricTime, ball.ball().RadiusInFlight);
}

bool HasJustBounced(const GameEntity& ball) {
  const auto& shown = ball.warpedParametricTime();
  const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
  return bounce >= shown.LastFrameParametricTime && bounce < shown.ParametricTime;
}

void RegisterBallWarpSystems(match::SystemRegistry& registry) {
  match::AddSystems<BallWarpParametricTimeSystem, PracticeBallWarpParametricTimeSystem, BallWarpResetSystem,
                    BallEstimateStrokeContactResetSystem>(registry);
}

}  // namespace presentation
