#include "match/ecs/feature.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/pre_identity_input_component.h"
#include "match/model/components/stroke_delay_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_kinds.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/netcode/messages/input_message_type.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/server/input_state_recorder.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// On the server, every player has their own time: they stand still until an approved input comes, and are
// then simulated alone up to its tick. The ball is simulated along with strokes and throws.
class ServerSimulationSystem : public ecs::IExecuteSystem {
 public:
  // `inputStateRecorder` may be null.
  ServerSimulationSystem(Contexts& contexts, std::shared_ptr<ecs::Feature> systems,
                         std::shared_ptr<IInputStateRecorder> inputStateRecorder)
      : _contexts(contexts),
        _systems(std::move(systems)),
        _inputStateRecorder(std::move(inputStateRecorder)),
        _inputs(GroupsOfPreInputs([&](auto preInput) { return ApprovedInputs(contexts, preInput); })),
        _identities(ApprovedInputs(contexts, InputMatcher::PreIdentityInput)),
        _dueStrokes(contexts.timeout.GetGroup(
            TimeoutMatcher::AllOf(TimeoutMatcher::StrokeDelay, TimeoutMatcher::Expired))),
        _balls(contexts.game.GetGroup(GameMatcher::Ball)) {}

  void Execute() override {
    // The order matters if a player has several inputs: the first one already simulates the player up to its
    // tick, and the ball moves along only if that input is a stroke or a throw.
    using enum InputMessageType;
    ForEachInputKind<EmojiInput, BoosterActivationInput, ForfeitInput, MoveInput, StrokeInput, NoStrokeInput,
                     ThrowInput, ReceiveBallInput, TimeToOpponentStrikeInput>([&](auto kind) {
      for (const InputEntity& entity : _inputs[static_cast<size_t>(kind.Type)]) {
        const auto& input = PreInputIn(entity, kind);
        Replay(kind.Type, input.SimulationTick, input.OwnerId);
      }
    });
    for (const InputEntity& entity : _identities) {
      const PreIdentityInputComponent& input = entity.preIdentityInput();
      Replay(InvalidInput, input.SimulationTick, input.OwnerId);
    }

    // Strikers whose clients have sent nothing more still meet the ball.
    for (const TimeoutEntity& entity : _dueStrokes) {
      const StrokeDelayComponent delay = entity.strokeDelay();
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(delay.PlayerId))
        RunSimulation(delay.StrokeInputTick + delay.TicksDuration, player);
    }
  }

  void RunSimulation(int32_t inputSimulationTick, GameEntity& entity) {
    const int32_t now = entity.clock().Tick;
    if (now >= inputSimulationTick) return;
    entity.isClockable(true);
    for (int32_t tick = now; tick < inputSimulationTick; ++tick) {
      _systems->Cleanup();
      _systems->Execute();
    }
    entity.isClockable(false);
  }

 private:
  void Replay(InputMessageType type, int32_t tick, int32_t ownerId) {
    using enum InputMessageType;
    const bool movesBall = type == StrokeInput || type == ThrowInput;
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(ownerId)) {
      if (movesBall) SetBallClockable(true);
      RunSimulation(tick, player);
      if (_inputStateRecorder && (movesBall || type == MoveInput)) _inputStateRecorder->Record(type, ownerId);
      if (movesBall) SetBallClockable(false);
    }
  }

  void SetBallClockable(bool clockable) {
    for (GameEntity& ball : _balls) ball.isClockable(clockable);
  }

  Contexts& _contexts;
  const std::shared_ptr<ecs::Feature> _systems;
  const std::shared_ptr<IInputStateRecorder> _inputStateRecorder;
  const std::vector<ecs::Group<InputEntity>> _inputs;  // approved, by InputMessageType
  const ecs::Group<InputEntity> _identities;
  const ecs::Group<TimeoutEntity> _dueStrokes;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace

void RegisterServerSimulationSystem(SystemRegistry& registry) {
  AddSystem<ServerSimulationSystem>(registry, [&registry](MatchBuild& build) {
    return std::make_shared<ServerSimulationSystem>(build.Contexts,
                                                    registry.MakeFeature("ServerSimulationSystems", build),
                                                    build.Services.Find<IInputStateRecorder>());
  });
}

}  // namespace match
