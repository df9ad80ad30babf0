#include "presentation/ball/ball_warp_systems.h"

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

// Simulated seconds to seconds along the ball's flight.
float PowerOf(const GameEntity& ball, const match::Contexts& contexts) {
  return ball.flightState().BallPower() * contexts.ScaledFixedStep();
}

void Show(WarpedParametricTimeComponent& warped, float seen, float next) {
  warped.LastFrameParametricTime = warped.ParametricTime;
  warped.ParametricTime = seen;
  warped.NextFrameParametricTime = next;
}

// Where it was seen last. It is never shown before its own time, unless it has to hurry: what lies further ahead of that
// belongs to another flight.
float Seen(const WarpedParametricTimeComponent& warped, float now, float lead = 0) {
  constexpr float mostAhead = 0.15f;  // an opponent's stroke is known late
  const float seen = warped.NextFrameParametricTime;
  if (seen <= now + mostAhead + std::max(lead, 0.f)) return seen;
  return now < mostAhead ? 0 : now;
}

// What bends the time changes during a flight, and an opponent's stroke is known one step late. Yet the ball
// goes on from where it was seen and makes up for the difference bit by bit.
void Advance(WarpedParametricTimeComponent& warped, float seen, float now, float next) {
  constexpr float kept = 0.8f, fastest = 2;  // of the difference, from step to step; times its own pace
  Show(warped, seen, std::clamp(next + (seen - now) * kept, seen, seen + (next - now) * fastest));
}

// Evenly to where the racket meets it, so that they come together. Who hasn't swung yet still may: it comes
// to him ever slower. One that was shown beyond his racket comes back to it. After a gap in the network the ball is
// known late, and has to be ahead of its own time to be there.
void FlyToRacket(WarpedParametricTimeComponent& warped, float now, float power, float contact,
                 const GameEntity& player, int32_t strokeTick) {
  constexpr int32_t swing = 2;
  const int32_t tick = player.clock().Tick, late = ShownLate(player);
  const int32_t hit = late + (player.hasStroking() ? player.stroking().CollisionTick
                                                   : std::max(strokeTick, tick + 1 - late) + swing);
  const float seen = Seen(warped, now, contact - now - power * float(hit - tick));
  Show(warped, seen, seen + std::max((contact - seen) / float(std::max(hit - tick, 1)), -power));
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
  const float now = ball.ball().ParametricTime, power = PowerOf(ball, _contexts), next = now + power;
  const float seen = Seen(warped, now);
  if (!ball.isInGame() && !ball.hasEstimatedStrokeContact()) return Advance(warped, seen, now, next);

  const float freeze = FreezeTime(ball);
  bool isReceived = false;
  for (const GameEntity& receiver : _receivers) {
    // After a gap in the network he may still count as the receiver of the ball that he has struck.
    if (receiver.player().Id == ball.owner().Id) continue;
    WarpForReceiver(ball, receiver, freeze);
    isReceived = true;
  }
  if (isReceived) return;
  for (const GameEntity& player : _stroking) {
    if (player.player().Id == ball.owner().Id) continue;
    if (player.hasStrokeContact()) return WarpForReceiver(ball, player, freeze);
    // The opponent's stroke is over before his ball is known.
    const float last = warped.NextFrameParametricTime;
    return Show(warped, last, last + std::max(last - warped.ParametricTime, 0.f) / 2);
  }
  // So slow from the start that the opponent's stroke will be known when it reaches him.
  const float pace = ball.isLocal() && freeze > 0 ? freeze / (freeze + _wait * power) : 1;
  warped.ParametricTimeOffset = now * pace;
  _behind = now - now * pace;
  Advance(warped, seen, curves.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(now * pace, freeze),
          curves.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(next * pace, freeze));
}

void BallWarpParametricTimeSystem::WarpForReceiver(GameEntity& ball, const GameEntity& receiver,
                                                   float freeze) {
  const auto& curves = _config->BallVisualParameters;
  auto& warped = ball.warpedParametricTime();
  const float now = ball.ball().ParametricTime, power = PowerOf(ball, _contexts), next = now + power;
  const float seen = Seen(warped, now);
  if (!receiver.hasStrokeContact()) {
    // It goes on from where it was shown when he received.
    const float received = warped.ParametricTimeOffset;
    const float delay = _behind + received -
                        curves.TranslatedBallParametricVisualTimeWithLatencyBeforeReceive(received, freeze);
    return Advance(warped, seen, now - delay, next - delay);
  }
  const float contact = float(receiver.strokeContact().TicksFromInitialPosition) * power;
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
        (now - contact) / power + float(receiver.stroking().CollisionTick - receiver.clock().Tick), 0.f);
  FlyToRacket(warped, now, power, contact, receiver, receiver.strokeContact().StrokeTick);
}

// When the ball reaches whoever is to receive it, along its flight.
float BallWarpParametricTimeSystem::FreezeTime(const GameEntity& ball) const {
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
        float(ball.estimatedStrokeContact().TicksFromInitialPosition) * PowerOf(ball, _contexts);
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
  const float now = ball.ball().ParametricTime, power = PowerOf(ball, _contexts), next = now + power;
  const float seen = Seen(warped, now);
  if (!ball.isInGame()) return Advance(warped, seen, now, next);
  if (ball.isLocal()) {
    Advance(warped, seen, now, next);
    warped.ParametricTimeOffset = warped.StrokeMissOffset = now;
    return;
  }
  const float tolerance =
      power / _contexts.time.FixedStep * Tolerance(ball, *_remoteConfig, _contexts.time.FixedStep);
  const auto warpFor = [&](const GameEntity& player, const match::StrokeContactComponent& stroke) {
    const float contact = float(stroke.TicksFromInitialPosition) * power;
    if (now <= contact + tolerance)
      return FlyToRacket(warped, now, power, contact, player, stroke.StrokeTick);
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
      // The player's own ball has been on its new way for a step already.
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

int32_t ShownLate(const GameEntity& player) { return player.isRemote() ? 1 : 0; }

bool LandsIn(const GameEntity& ball) { return ball.isValidTrajectory() || ball.isLandInbounds(); }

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
