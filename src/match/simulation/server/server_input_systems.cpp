#include "match/simulation/server/server_input_systems.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/pre_booster_input_component.h"
#include "match/model/components/pre_emoji_input_component.h"
#include "match/model/components/pre_forfeit_input_component.h"
#include "match/model/components/pre_move_input_component.h"
#include "match/model/components/pre_no_stroke_input_component.h"
#include "match/model/components/pre_receive_ball_input_component.h"
#include "match/model/components/pre_stroke_input_component.h"
#include "match/model/components/pre_throw_input_component.h"
#include "match/model/components/pre_time_to_opponent_strike_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/server/approved_inputs.h"

namespace match {

namespace {

void Add(InputEntity& input, const PreEmojiInputComponent& pre) {
  input.AddEmojiInput(pre.SimulationTick, pre.OwnerId, pre.EmojiId);
}
void Add(InputEntity& input, const PreBoosterInputComponent& pre) {
  input.AddBoosterInput(pre.SimulationTick, pre.BoosterId, pre.OwnerId);
}
void Add(InputEntity& input, const PreForfeitInputComponent& pre) {
  input.AddForfeitInput(pre.SimulationTick, pre.OwnerId);
}
void Add(InputEntity& input, const PreMoveInputComponent& pre) {
  input.AddMoveInput(pre.SimulationTick, pre.OwnerId, pre.Position);
}
void Add(InputEntity& input, const PreStrokeInputComponent& pre) {
  input.AddStrokeInput(pre.SimulationTick, pre.OwnerId, pre.BallId, pre.InitialVelocity, pre.TargetPosition,
                       pre.SwipeNormalizedSpeed, pre.SwipeDirection, pre.SwipeLength, pre.SwipeSpeed,
                       pre.TimeToLand, pre.TimeToLandWithoutPowerDump, pre.MinTimeToLand);
}
void Add(InputEntity& input, const PreThrowInputComponent& pre) {
  input.AddThrowInput(pre.SimulationTick, pre.OwnerId);
}
void Add(InputEntity& input, const PreReceiveBallInputComponent& pre) {
  input.AddReceiveBallInput(pre.SimulationTick, pre.OwnerId, pre.BallId);
}
void Add(InputEntity& input, const PreTimeToOpponentStrikeInputComponent& pre) {
  input.AddTimeToOpponentStrikeInput(pre.SimulationTick, pre.OwnerId, pre.Value);
}
void Add(InputEntity& input, const PreNoStrokeInputComponent& pre) {
  input.AddNoStrokeInput(pre.SimulationTick, pre.OwnerId);
}

template <auto PreInput>
void Create(InputContext& context, const ecs::Group<InputEntity>& received, int32_t tick) {
  for (const InputEntity& entity : received)
    if (const auto& pre = (entity.*PreInput)(); entity.isApproved() && pre.SimulationTick == tick)
      Add(context.CreateEntity(), pre);
}

}  // namespace

ServerPlayerInputCreatorSystem::ServerPlayerInputCreatorSystem(Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clock, GameMatcher::Clockable))) {}

void ServerPlayerInputCreatorSystem::Execute() {
  InputContext& input = _contexts.input;
  for (const GameEntity& player : _players) {
    const int32_t id = player.player().Id, tick = player.clock().Tick;
    Create<&InputEntity::preEmojiInput>(input, input.GetEntitiesWithPreEmojiInput(id), tick);
    Create<&InputEntity::preBoosterInput>(input, input.GetEntitiesWithPreBoosterInput(id), tick);
    Create<&InputEntity::preForfeitInput>(input, input.GetEntitiesWithPreForfeitInput(id), tick);
    Create<&InputEntity::preMoveInput>(input, input.GetEntitiesWithPreMoveInput(id), tick);
    Create<&InputEntity::preStrokeInput>(input, input.GetEntitiesWithPreStrokeInput(id), tick);
    Create<&InputEntity::preThrowInput>(input, input.GetEntitiesWithPreThrowInput(id), tick);
    Create<&InputEntity::preReceiveBallInput>(input, input.GetEntitiesWithPreReceiveBallInput(id), tick);
    Create<&InputEntity::preTimeToOpponentStrikeInput>(
        input, input.GetEntitiesWithPreTimeToOpponentStrikeInput(id), tick);
    Create<&InputEntity::preNoStrokeInput>(input, input.GetEntitiesWithPreNoStrokeInput(id), tick);
  }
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
    Create<&InputEntity::preStrokeInput>(_contexts.input, _strokes, tick);
    Create<&InputEntity::preThrowInput>(_contexts.input, _throws, tick);
    for (const InputEntity& entity : _receivedBalls)  // at any tick: their receivers keep other time
      Add(_contexts.input.CreateEntity(), entity.preReceiveBallInput());
  }
}

ServerInputCleanupSystem::ServerInputCleanupSystem(Contexts& contexts)
    : _inputs(contexts.input.GetGroup(
          InputMatcher::AnyOf(InputMatcher::MoveInput, InputMatcher::StrokeInput, InputMatcher::ThrowInput,
                              InputMatcher::ReceiveBallInput, InputMatcher::EmojiInput,
                              InputMatcher::ForfeitInput, InputMatcher::NoStrokeInput))) {}

void ServerInputCleanupSystem::Execute() {
  for (InputEntity& input : _inputs) input.Destroy();
}

}  // namespace match
