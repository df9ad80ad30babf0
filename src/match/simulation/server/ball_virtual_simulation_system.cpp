/*
 * Sends a client the ball as it stands after a number of simulated ticks, packed as a
 * StateChangeBall message. Execute goes through the refused inputs and the approved resync
 * requests and looks up the player behind each. The tick count comes from the input's clock for a
 * refusal and from the global clock for a request. Send lets VirtualSimulation write the result
 * and leaves it in a remote state entity that names the ball and its one recipient. A stroke
 * refused while its player is serving takes a shorter way, without simulation.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/last_ball_synchronization_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/pre_resync_input_component.h"
#include "match/model/components/received_input_server_timestamp_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/messages/byte_writer.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/server/virtual_simulation.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Corrects clients whose ball differs from the server's: those whose input would have changed it but was
// refused, and those that ask for it. They get the ball as it will be at their own tick.
class BallVirtualSimulationSystem : public ecs::IExecuteSystem {
 public:
  // An input counts as refused when it is neither Waiting nor Approved. Owner is required because
  // Execute finds the player by it, and Clock because AnswerRefusal counts ticks from it.
  BallVirtualSimulationSystem(Contexts& contexts, VirtualSimulation simulation)
      : _contexts(contexts),
        _simulation(std::move(simulation)),
        _refused(
            contexts.input.GetGroup(InputMatcher::AllOf(InputMatcher::Owner, InputMatcher::Clock)
                                        .AndAnyOf(InputMatcher::PreStrokeInput, InputMatcher::PreThrowInput,
                                                  InputMatcher::PreReceiveBallInput)
                                        .NoneOf(InputMatcher::Waiting, InputMatcher::Approved))),
        _requests(ApprovedInputs(contexts, InputMatcher::PreResyncInput)),
        _globalClock(
            contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::GlobalClock))),
        _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Clock))) {}

  void Execute() override {
    for (const InputEntity& input : _refused)
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.owner().Id))
        AnswerRefusal(input, player, _balls.Single());

    // A request runs the ball ahead by the server ticks since the player's last received input:
    // with the global clock at 500 and ServerTick at 488, by 12. An id that belongs to no player
    // sends nothing.
    for (const InputEntity& request : _requests)
      for (const GameEntity& player : _contexts.game.GetEntitiesWithPlayer(request.preResyncInput().OwnerId))
        Send(_globalClock.Single().clock().Tick - player.receivedInputServerTimestamp().ServerTick,
             player.player().Id, _balls.Single());
  }

 private:
  void AnswerRefusal(const InputEntity& input, const GameEntity& player, const GameEntity& ball) {
    const int32_t playerId = player.player().Id;
    if (input.hasPreStrokeInput() && player.hasServing()) {
      // Without a NetworkWriter, the ball is sent in its present state.
      RemoteStateEntity& state = _contexts.remoteState.CreateEntity();
      state.AddResyncBall(ball.ball().Id);
      state.AddResyncRecipient(playerId);
      return;
    }
    // A stroke counts from the player's last ball synchronization, a throw or a reception from the
    // player's own clock. A stroke with clock 130 after a synchronization at tick 118 gives 12
    // ticks.
    const int32_t since =
        input.hasPreStrokeInput() ? player.lastBallSynchronization().Tick : player.clock().Tick;
    Send(input.clock().Tick - since, playerId, ball);
  }

  void Send(int32_t simulationTicks, int32_t playerId, const GameEntity& ball) {
    const auto writer = std::make_shared<ByteWriter>();
    // The message has to be started before the simulation writes to the same writer, or the state
    // would precede its type.
    writer->StartMessage(GameplayMsg::StateChangeBall);
    _simulation.Write(ball, simulationTicks, _contexts.game.timeScale().Factor, *writer);
    RemoteStateEntity& state = _contexts.remoteState.CreateEntity();
    state.AddNetworkWriter(writer);
    state.AddResyncBall(ball.ball().Id);
    state.AddResyncRecipient(playerId);
  }

  Contexts& _contexts;
  const VirtualSimulation _simulation;
  const ecs::Group<InputEntity> _refused, _requests;
  const ecs::Group<GameEntity> _globalClock, _balls;
};

}  // namespace

// The factory holds the registry by reference and uses it only when a match is built, so the
// registry has to live until then.
void RegisterBallVirtualSimulationSystem(SystemRegistry& registry) {
  AddSystem<BallVirtualSimulationSystem>(registry, [&registry](MatchBuild& build) {
    return std::make_shared<BallVirtualSimulationSystem>(
        build.Contexts,
        VirtualSimulation(*ReceiveStrategyWrapper::Create(registry, build, "ServerBallSimulationSystems"),
                          build.EntityCopy));
  });
}

}  // namespace match
