#include "match/netcode/client/state_deserializer_systems.h"

#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/messages/packet_error.h"
#include "match/serializer/entity_network_serializer.h"

namespace match {

StateDeserializerSystem::StateDeserializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts,
                                                 std::shared_ptr<const WorldConstants> world)
    : _client(std::move(client)), _contexts(contexts), _world(std::move(world)) {}

StateDeserializerSystem::~StateDeserializerSystem() { _client->ResetHandlers(); }

void StateDeserializerSystem::Read(RemoteStateEntity& state, INetworkReader& reader) const {
  EntityNetworkSerializer::Deserialize(state, reader, *_world);
  constexpr int32_t longestMatch = 1'000'000;  // ticks: half a day
  const int32_t tick = state.hasClock() ? state.clock().Tick : 0;
  if (tick >= -longestMatch && tick <= longestMatch) return;
  state.Destroy();
  throw PacketError("a state of tick " + std::to_string(tick));
}

BallStateDeserializerSystem::BallStateDeserializerSystem(std::shared_ptr<GameplayClient> client,
                                                         Contexts& contexts,
                                                         std::shared_ptr<const WorldConstants> world)
    : StateDeserializerSystem(std::move(client), contexts, std::move(world)) {
  _client->OnBallStateChange([this](INetworkReader& reader) { CreateBallState(reader); });
}

void BallStateDeserializerSystem::CreateBallState(INetworkReader& reader) {
  Read(_contexts.remoteState.CreateEntity(), reader);
}

PlayerStateDeserializerSystem::PlayerStateDeserializerSystem(std::shared_ptr<GameplayClient> client,
                                                             Contexts& contexts,
                                                             std::shared_ptr<const WorldConstants> world)
    : StateDeserializerSystem(std::move(client), contexts, std::move(world)) {
  _client->OnPlayerStateChange([this](INetworkReader& reader) { CreatePlayerState(reader); });
}

void PlayerStateDeserializerSystem::CreatePlayerState(INetworkReader& reader) {
  const bool wipeout = reader.ReadBoolean();
  RemoteStateEntity& state = _contexts.remoteState.CreateEntity();
  state.isWipeout(wipeout);
  Read(state, reader);
}

}  // namespace match
