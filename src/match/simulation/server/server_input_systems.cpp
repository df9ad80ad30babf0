/*
 * Feeds approved inputs into the simulation one tick at a time. The two creator systems copy them
 * into new input entities, for players or for the ball, and the cleanup system destroys entities
 * again so that a tick's inputs do not act twice. Clockable selects who takes part:
 * ServerSimulationSystem sets it on a player, and for strokes and throws on the ball, only while
 * it runs them forward. The approved input itself is left as it is.
 */
#include "match/ecs/group.h"
#include "match/ecs/pending_component.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_kinds.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Creates the input to be simulated from the received one.
template <class Kind>
void Create(InputContext& context, const InputEntity& received, Kind kind) {
  // The component is filled before Add attaches it, so the entity never carries a StrokeInput,
  // say, with its values still unset.
  ecs::PendingComponent<typename Kind::Component> input(context.CreateEntity(), kind.Input.component);
  *input = PreInputIn(received, kind);
  input.Add();
}

// Approval is checked here because the player system passes in a player's inputs by owner, not
// from an approved group. The tick must match exactly: an input for tick 40 is created when the
// clock stands at 40, and one for 39 is not made up for later.
template <class Kind>
void CreateAt(int32_t tick, InputContext& context, const ecs::Group<InputEntity>& received, Kind kind) {
  for (const InputEntity& entity : received)
    if (entity.isApproved() && PreInputIn(entity, kind).SimulationTick == tick) Create(context, entity, kind);
}

// Turns the clockable players' approved inputs for their present tick into those that are simulated.
class ServerPlayerInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  explicit ServerPlayerInputCreatorSystem(Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clock, GameMatcher::Clockable))),
        _approved(GroupsOfPreInputs([&](auto preInput) { return ApprovedInputs(contexts, preInput); })) {}

  void Execute() override {
    for (const GameEntity& player : _players)
      ForEachInputKind([&](auto kind) {
        // The approved groups serve only as a quick test: if nobody has an approved input of this
        // kind, the lookup by owner is skipped.
        if (_approved[static_cast<size_t>(kind.Type)].IsEmpty()) return;
        CreateAt(player.clock().Tick, _contexts.input, kind.PreInputsOf(player.player().Id, _contexts.input),
                 kind);
      });
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const std::vector<ecs::Group<InputEntity>> _approved;  // by InputMessageType
};

// Creates the inputs to be simulated for a ball that is simulated without its players.
class ServerBallInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  // Only strokes, throws and receptions are gathered, the same three kinds for which
  // BallVirtualSimulationSystem answers a refusal.
  explicit ServerBallInputCreatorSystem(Contexts& contexts)
      : _contexts(contexts),
        _balls(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Clock, GameMatcher::Clockable))),
        _strokes(ApprovedInputs(contexts, InputMatcher::PreStrokeInput)),
        _throws(ApprovedInputs(contexts, InputMatcher::PreThrowInput)),
        _receivedBalls(ApprovedInputs(contexts, InputMatcher::PreReceiveBallInput)) {}

  void Execute() override {
    for (const GameEntity& ball : _balls) {
      const int32_t tick = ball.clock().Tick;
      // Strokes and throws are compared with the ball's clock, whoever their owner is, since no
      // player's clock runs along here.
      CreateAt(tick, _contexts.input, _strokes, InputKind<InputMessageType::StrokeInput>());
      CreateAt(tick, _contexts.input, _throws, InputKind<InputMessageType::ThrowInput>());
      // Without a tick test, a reception is created anew in each pass for as long as it stays
      // approved.
      for (const InputEntity& entity : _receivedBalls)  // at any tick: receivers have clocks of their own
        Create(_contexts.input, entity, InputKind<InputMessageType::ReceiveBallInput>());
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<InputEntity> _strokes, _throws, _receivedBalls;
};

// Destroys the inputs of a simulated tick. Booster and TimeToOpponentStrike inputs last for the whole server
// step.
class ServerInputCleanupSystem : public ecs::IExecuteSystem {
 public:
  // A kind added to the input list is cleaned up after its tick unless it is excluded here as
  // well.
  explicit ServerInputCleanupSystem(Contexts& contexts)
      : _inputs(contexts.input.GetGroup(AnyInput([](auto kind) {
          return kind.Type != InputMessageType::BoosterActivationInput &&
                 kind.Type != InputMessageType::TimeToOpponentStrikeInput;
        }))) {}

  void Execute() override {
    for (InputEntity& input : _inputs) input.Destroy();
  }

 private:
  const ecs::Group<InputEntity> _inputs;
};

}  // namespace

void RegisterServerInputSystems(SystemRegistry& registry) {
  AddSystems<ServerPlayerInputCreatorSystem, ServerBallInputCreatorSystem, ServerInputCleanupSystem>(
      registry);
}

}  // namespace match
