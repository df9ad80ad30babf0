#include "match/netcode/client/client_history_writer_systems.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_kinds.h"
#include "match/serializer/entity_network_serializer.h"

namespace match {

BallHistoryWriterSystem::BallHistoryWriterSystem(Contexts& contexts)
    : _contexts(contexts),
      _localBalls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Local))) {}

void BallHistoryWriterSystem::Execute() {
  for (const GameEntity& ball : _localBalls) {
    const HistoryEntity* latest = FindLatest(ball.ball().Id);
    if (!latest || KeepHistory(*latest, ball))
      EntityNetworkSerializer::Overwrite(_contexts.history.CreateEntity(), ball);
  }
}

const HistoryEntity* BallHistoryWriterSystem::FindLatest(int32_t ballId) const {
  const HistoryEntity* latest = nullptr;
  for (const HistoryEntity& entry : _contexts.history.GetEntitiesWithBall(ballId))
    if (!latest || entry.clock().Tick >= latest->clock().Tick) latest = &entry;
  return latest;
}

bool BallHistoryWriterSystem::KeepHistory(const HistoryEntity& latest, const GameEntity& ball) {
  if (!latest.hasFlightState() || !ball.hasFlightState())
    return latest.hasFlightState() != ball.hasFlightState();
  const FlightStateComponent &before = latest.flightState(), &now = ball.flightState();
  return before.InitialPosition() != now.InitialPosition() ||
         before.InitialVelocity() != now.InitialVelocity();
}

PlayerHistoryWriterSystem::PlayerHistoryWriterSystem(Contexts& contexts)
    : _contexts(contexts),
      _localPlayers(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Local, GameMatcher::Clockable))) {}

void PlayerHistoryWriterSystem::Execute() {
  for (const GameEntity& player : _localPlayers)
    if (KeepHistory(player)) EntityNetworkSerializer::Overwrite(_contexts.history.CreateEntity(), player);
}

bool PlayerHistoryWriterSystem::KeepHistory(const GameEntity& player) const {
  bool keeps = false;
  ForEachInputKind([&](auto kind) {
    if (kind.Type != InputMessageType::NoStrokeInput)
      keeps |= !kind.InputsOf(player.player().Id, _contexts.input).IsEmpty();
  });
  return keeps;
}

void ClientInputHistoryWriterSystem::Execute() {
  ForEachInputKind([&](auto kind) {
    for (const InputEntity& input : _contexts.input.GetGroup(kind.Input)) {
      HistoryEntity& entry = _contexts.history.CreateEntity();
      entry.AddClock(InputIn(input, kind).SimulationTick);
      entry.CopyComponent(kind.Record.component, input, kind.Input.component);
    }
  });
}

}  // namespace match
