/*
 * Answers each approved resync request with one StateChangePlayer message per player, the
 * requester included. Each player is simulated ahead by their own number of ticks, because inputs
 * from different clients reach the server at different times. The results become remote state
 * entities, addressed to the requester alone.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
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

// Sends clients that ask for it the state of every player, simulated ahead from the player's last input to
// the server's present tick.
class PlayerVirtualSimulationSystem : public ecs::IExecuteSystem {
 public:
  // Execute reads the timestamp of each player it visits without a check, so the group admits only
  // players that have one. A player without it is left out of the answer.
  PlayerVirtualSimulationSystem(Contexts& contexts, VirtualSimulation simulation)
      : _contexts(contexts),
        _simulation(std::move(simulation)),
        _requests(ApprovedInputs(contexts, InputMatcher::PreResyncInput)),
        _globalClock(
            contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::GlobalClock))),
        _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clock,
                                                           GameMatcher::ReceivedInputServerTimestamp))) {}

  void Execute() override {
    for (const InputEntity& request : _requests) {
      const int32_t now = _globalClock.Single().clock().Tick;
      for (const GameEntity& player : _players) {
        // Each pair of request and player gets a fresh writer and entity: two requests in a match
        // of four players make eight messages.
        const auto writer = std::make_shared<ByteWriter>();
        writer->StartMessage(GameplayMsg::StateChangePlayer);
        // The flag stands between the message start and the simulated state, and a reader has to
        // take it in that order.
        writer->Write(false);  // the client keeps its recorded inputs
        // With the global clock at 900, a player whose last input came at server tick 893 is run
        // ahead by 7 ticks, and one whose input came at 900 by none.
        _simulation.Write(player, now - player.receivedInputServerTimestamp().ServerTick,
                          _contexts.game.timeScale().Factor, *writer);
        RemoteStateEntity& state = _contexts.remoteState.CreateEntity();
        state.AddNetworkWriter(writer);
        // The player described and the client addressed are separate ids, and they are equal only
        // in the message about the requester.
        state.AddResyncPlayer(player.player().Id);
        state.AddResyncRecipient(request.preResyncInput().OwnerId);
      }
    }
  }

 private:
  Contexts& _contexts;
  const VirtualSimulation _simulation;
  const ecs::Group<InputEntity> _requests;
  const ecs::Group<GameEntity> _globalClock, _players;
};

}  // namespace

// The simulation gets its systems under a different name than the ball's, so the two can be made
// up of different systems. The registry is captured by reference and must still exist when a match
// is built.
void RegisterPlayerVirtualSimulationSystem(SystemRegistry& registry) {
  AddSystem<PlayerVirtualSimulationSystem>(registry, [&registry](MatchBuild& build) {
    return std::make_shared<PlayerVirtualSimulationSystem>(
        build.Contexts,
        VirtualSimulation(*ReceiveStrategyWrapper::Create(registry, build, "ServerPlayerSimulationSystems"),
                          build.EntityCopy));
  });
}

}  // namespace match
