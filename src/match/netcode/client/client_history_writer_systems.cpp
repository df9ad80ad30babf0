#include "match/netcode/client/client_history_writer_systems.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/booster_input_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/emoji_input_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/forfeit_input_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/history_context.h"
#include "match/model/history_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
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
  InputContext& input = _contexts.input;
  const int32_t id = player.player().Id;
  return !input.GetEntitiesWithMoveInput(id).IsEmpty() || !input.GetEntitiesWithStrokeInput(id).IsEmpty() ||
         !input.GetEntitiesWithThrowInput(id).IsEmpty() ||
         !input.GetEntitiesWithReceiveBallInput(id).IsEmpty() ||
         !input.GetEntitiesWithTimeToOpponentStrikeInput(id).IsEmpty() ||
         !input.GetEntitiesWithEmojiInput(id).IsEmpty() || !input.GetEntitiesWithBoosterInput(id).IsEmpty() ||
         !input.GetEntitiesWithForfeitInput(id).IsEmpty();
}

template <auto Component>
static void Keep(Contexts& contexts, ecs::Holding<InputEntity> kind, ecs::Holding<HistoryEntity> kept) {
  for (const InputEntity& input : contexts.input.GetGroup(kind)) {
    HistoryEntity& entry = contexts.history.CreateEntity();
    entry.AddClock((input.*Component)().SimulationTick);
    entry.CopyComponent(kept.component, input, kind.component);
  }
}

void ClientInputHistoryWriterSystem::Execute() {
  using I = InputMatcher;
  using H = HistoryMatcher;
  Keep<&InputEntity::moveInput>(_contexts, I::MoveInput, H::MoveInput);
  Keep<&InputEntity::strokeInput>(_contexts, I::StrokeInput, H::StrokeInput);
  Keep<&InputEntity::noStrokeInput>(_contexts, I::NoStrokeInput, H::NoStrokeInput);
  Keep<&InputEntity::throwInput>(_contexts, I::ThrowInput, H::ThrowInput);
  Keep<&InputEntity::receiveBallInput>(_contexts, I::ReceiveBallInput, H::ReceiveBallInput);
  Keep<&InputEntity::emojiInput>(_contexts, I::EmojiInput, H::EmojiInput);
  Keep<&InputEntity::boosterInput>(_contexts, I::BoosterInput, H::BoosterInput);
  Keep<&InputEntity::forfeitInput>(_contexts, I::ForfeitInput, H::ForfeitInput);
  Keep<&InputEntity::timeToOpponentStrikeInput>(_contexts, I::TimeToOpponentStrikeInput,
                                                H::TimeToOpponentStrikeInput);
}

}  // namespace match
