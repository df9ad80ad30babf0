#include "match/simulation/server/server_simulation_system.h"

#include "match/ecs/feature.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/pre_booster_input_component.h"
#include "match/model/components/pre_emoji_input_component.h"
#include "match/model/components/pre_forfeit_input_component.h"
#include "match/model/components/pre_identity_input_component.h"
#include "match/model/components/pre_move_input_component.h"
#include "match/model/components/pre_no_stroke_input_component.h"
#include "match/model/components/pre_receive_ball_input_component.h"
#include "match/model/components/pre_stroke_input_component.h"
#include "match/model/components/pre_throw_input_component.h"
#include "match/model/components/pre_time_to_opponent_strike_input_component.h"
#include "match/model/components/stroke_delay_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/server/input_state_recorder.h"

namespace match {

ServerSimulationSystem::ServerSimulationSystem(Contexts& contexts, std::shared_ptr<ecs::Feature> systems,
                                               std::shared_ptr<IInputStateRecorder> inputStateRecorder)
    : _contexts(contexts),
      _systems(std::move(systems)),
      _inputStateRecorder(std::move(inputStateRecorder)),
      _emojis(ApprovedInputs(contexts, InputMatcher::PreEmojiInput)),
      _boosters(ApprovedInputs(contexts, InputMatcher::PreBoosterInput)),
      _forfeits(ApprovedInputs(contexts, InputMatcher::PreForfeitInput)),
      _moves(ApprovedInputs(contexts, InputMatcher::PreMoveInput)),
      _strokes(ApprovedInputs(contexts, InputMatcher::PreStrokeInput)),
      _noStrokes(ApprovedInputs(contexts, InputMatcher::PreNoStrokeInput)),
      _throws(ApprovedInputs(contexts, InputMatcher::PreThrowInput)),
      _receivedBalls(ApprovedInputs(contexts, InputMatcher::PreReceiveBallInput)),
      _timesToOpponentStrike(ApprovedInputs(contexts, InputMatcher::PreTimeToOpponentStrikeInput)),
      _identities(ApprovedInputs(contexts, InputMatcher::PreIdentityInput)),
      _dueStrokes(contexts.timeout.GetGroup(
          TimeoutMatcher::AllOf(TimeoutMatcher::StrokeDelay, TimeoutMatcher::Expired))),
      _balls(contexts.game.GetGroup(GameMatcher::Ball)) {}

void ServerSimulationSystem::Execute() {
  Replay<&InputEntity::preEmojiInput>(_emojis);
  Replay<&InputEntity::preBoosterInput>(_boosters);
  Replay<&InputEntity::preForfeitInput>(_forfeits);
  Replay<&InputEntity::preMoveInput>(_moves, InputMessageType::MoveInput);
  Replay<&InputEntity::preStrokeInput>(_strokes, InputMessageType::StrokeInput);
  Replay<&InputEntity::preNoStrokeInput>(_noStrokes);
  Replay<&InputEntity::preThrowInput>(_throws, InputMessageType::ThrowInput);
  Replay<&InputEntity::preReceiveBallInput>(_receivedBalls);
  Replay<&InputEntity::preTimeToOpponentStrikeInput>(_timesToOpponentStrike);
  Replay<&InputEntity::preIdentityInput>(_identities);

  // Strikers from whom nothing more has come still meet the ball.
  for (const TimeoutEntity& entity : _dueStrokes) {
    const StrokeDelayComponent delay = entity.strokeDelay();
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(delay.PlayerId))
      RunSimulation(delay.StrokeInputTick + delay.TicksDuration, player);
  }
}

// `recorded` is the kind under which replays know the input; InvalidInput isn't recorded.
template <auto PreInput>
void ServerSimulationSystem::Replay(const ecs::Group<InputEntity>& approved, InputMessageType recorded) {
  const bool movesBall =
      recorded == InputMessageType::StrokeInput || recorded == InputMessageType::ThrowInput;
  for (const InputEntity& entity : approved) {
    const int32_t tick = (entity.*PreInput)().SimulationTick, owner = (entity.*PreInput)().OwnerId;
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(owner)) {
      if (movesBall) SetBallClockable(true);
      RunSimulation(tick, player);
      if (_inputStateRecorder && recorded != InputMessageType::InvalidInput)
        _inputStateRecorder->Record(recorded, owner);
      if (movesBall) SetBallClockable(false);
    }
  }
}

void ServerSimulationSystem::RunSimulation(int32_t inputSimulationTick, GameEntity& entity) {
  const int32_t now = entity.clock().Tick;
  if (now >= inputSimulationTick) return;
  entity.isClockable(true);
  for (int32_t tick = now; tick < inputSimulationTick; ++tick) {
    _systems->Cleanup();
    _systems->Execute();
  }
  entity.isClockable(false);
}

void ServerSimulationSystem::SetBallClockable(bool clockable) {
  for (GameEntity& ball : _balls) ball.isClockable(clockable);
}

}  // namespace match
