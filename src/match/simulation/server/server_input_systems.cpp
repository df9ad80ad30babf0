#include "match/simulation/server/server_input_systems.h"

#include "match/ecs/spare.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_kinds.h"
#include "match/simulation/server/approved_inputs.h"

namespace match {

namespace {

// Simulates what the received input asks for.
template <class Kind>
void Create(InputContext& context, const InputEntity& received, Kind kind) {
  ecs::Spare<typename Kind::Component> input(context.CreateEntity(), kind.Input.component);
  *input = PreInputIn(received, kind);
  input.Add();
}

template <class Kind>
void CreateAt(int32_t tick, InputContext& context, const ecs::Group<InputEntity>& received, Kind kind) {
  for (const InputEntity& entity : received)
    if (entity.isApproved() && PreInputIn(entity, kind).SimulationTick == tick) Create(context, entity, kind);
}

}  // namespace

ServerPlayerInputCreatorSystem::ServerPlayerInputCreatorSystem(Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clock, GameMatcher::Clockable))) {}

void ServerPlayerInputCreatorSystem::Execute() {
  for (const GameEntity& player : _players)
    ForEachInputKind([&](auto kind) {
      CreateAt(player.clock().Tick, _contexts.input, kind.PreInputsOf(player.player().Id, _contexts.input),
               kind);
    });
}

ServerBallInputCreatorSystem::ServerBallInputCreatorSystem(Contexts& contexts)
    : _contexts(contexts),
      _balls(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Clock, GameMatcher::Clockable))),
      _strokes(ApprovedInputs(contexts, InputMatcher::PreStrokeInput)),
      _throws(ApprovedInputs(contexts, InputMatcher::PreThrowInput)),
      _receivedBalls(ApprovedInputs(contexts, InputMatcher::PreReceiveBallInput)) {}

void ServerBallInputCreatorSystem::Execute() {
  for (const GameEntity& ball : _balls) {
    const int32_t tick = ball.clock().Tick;
    CreateAt(tick, _contexts.input, _strokes, InputKind<InputMessageType::StrokeInput>());
    CreateAt(tick, _contexts.input, _throws, InputKind<InputMessageType::ThrowInput>());
    for (const InputEntity& entity : _receivedBalls)  // at any tick: their receivers keep other time
      Create(_contexts.input, entity, InputKind<InputMessageType::ReceiveBallInput>());
  }
}

ServerInputCleanupSystem::ServerInputCleanupSystem(Contexts& contexts)
    : _inputs(contexts.input.GetGroup(AnyInput([](auto kind) {
        return kind.Type != InputMessageType::BoosterActivationInput &&
               kind.Type != InputMessageType::TimeToOpponentStrikeInput;
      }))) {}

void ServerInputCleanupSystem::Execute() {
  for (InputEntity& input : _inputs) input.Destroy();
}

}  // namespace match
