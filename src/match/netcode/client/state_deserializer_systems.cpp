#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/remote_state_context.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/messages/packet_error.h"
#include "match/serializer/entity_network_serializer.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Turns the server's states into entities that wait for the next steps: each step applies one state per ball
// and player. States arrive between the steps, so there is nothing to execute.
class StateDeserializerSystem : public ecs::ISystem {
 public:
  ~StateDeserializerSystem() override { _client->ResetHandlers(); }

 protected:
  StateDeserializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts,
                          std::shared_ptr<const WorldConstants> world)
      : _client(std::move(client)), _contexts(contexts), _world(std::move(world)) {}

  void Read(RemoteStateEntity& state, INetworkReader& reader) const {
    EntityNetworkSerializer::Deserialize(state, reader, *_world);
    constexpr int32_t longestMatch = 1'000'000;  // ticks, about nine hours
    const int32_t tick = state.hasClock() ? state.clock().Tick : 0;
    if (tick >= -longestMatch && tick <= longestMatch) return;
    state.Destroy();
    throw PacketError("a state of tick " + std::to_string(tick));
  }

  const std::shared_ptr<GameplayClient> _client;
  Contexts& _contexts;

 private:
  const std::shared_ptr<const WorldConstants> _world;
};

class BallStateDeserializerSystem final : public StateDeserializerSystem {
 public:
  BallStateDeserializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts,
                              std::shared_ptr<const WorldConstants> world)
      : StateDeserializerSystem(std::move(client), contexts, std::move(world)) {
    _client->OnBallStateChange([this](INetworkReader& reader) { CreateBallState(reader); });
  }

 private:
  void CreateBallState(INetworkReader& reader) { Read(_contexts.remoteState.CreateEntity(), reader); }
};

class PlayerStateDeserializerSystem final : public StateDeserializerSystem {
 public:
  PlayerStateDeserializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts,
                                std::shared_ptr<const WorldConstants> world)
      : StateDeserializerSystem(std::move(client), contexts, std::move(world)) {
    _client->OnPlayerStateChange([this](INetworkReader& reader) { CreatePlayerState(reader); });
  }

 private:
  void CreatePlayerState(INetworkReader& reader) {
    const bool wipeout = reader.ReadBoolean();
    RemoteStateEntity& state = _contexts.remoteState.CreateEntity();
    state.isWipeout(wipeout);
    Read(state, reader);
  }
};

}  // namespace

void RegisterStateDeserializerSystems(SystemRegistry& registry) {
  AddSystem<BallStateDeserializerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallStateDeserializerSystem>(build.Services.Get<GameplayClient>(), build.Contexts,
                                                         build.Config->WorldConstants);
  });
  AddSystem<PlayerStateDeserializerSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<PlayerStateDeserializerSystem>(build.Services.Get<GameplayClient>(),
                                                           build.Contexts, build.Config->WorldConstants);
  });
}

}  // namespace match
