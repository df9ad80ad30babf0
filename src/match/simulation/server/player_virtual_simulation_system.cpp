#include "match/simulation/server/player_virtual_simulation_system.h"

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
#include "match/simulation/server/approved_inputs.h"

namespace match {

PlayerVirtualSimulationSystem::PlayerVirtualSimulationSystem(Contexts& contexts, VirtualSimulation simulation)
    : _contexts(contexts),
      _simulation(std::move(simulation)),
      _requests(ApprovedInputs(contexts, InputMatcher::PreResyncInput)),
      _globalClock(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Clock, GameMatcher::GlobalClock))),
      _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Clock,
                                                         GameMatcher::ReceivedInputServerTimestamp))) {}

void PlayerVirtualSimulationSystem::Execute() {
  for (const InputEntity& request : _requests) {
    const int32_t now = _globalClock.Single().clock().Tick;
    for (const GameEntity& player : _players) {
      const auto writer = std::make_shared<ByteWriter>();
      writer->StartMessage(GameplayMsg::StateChangePlayer);
      writer->Write(false);  // no wipeout
      _simulation.Write(player, now - player.receivedInputServerTimestamp().ServerTick,
                        _contexts.game.timeScale().Factor, *writer);
      RemoteStateEntity& state = _contexts.remoteState.CreateEntity();
      state.AddNetworkWriter(writer);
      state.AddResyncPlayer(player.player().Id);
      state.AddResyncRecipient(request.preResyncInput().OwnerId);
    }
  }
}

}  // namespace match
