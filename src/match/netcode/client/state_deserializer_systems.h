#pragma once

#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameplayClient;
class INetworkReader;
class RemoteStateEntity;
struct WorldConstants;

// The states that the server sends, as entities that wait for the next steps: one of each ball or player is
// applied a step. They come between the steps, so there is nothing to execute.
class StateDeserializerSystem : public ecs::ISystem {
 public:
  ~StateDeserializerSystem() override;

 protected:
  StateDeserializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts,
                          std::shared_ptr<const WorldConstants> world);
  void Read(RemoteStateEntity& state, INetworkReader& reader) const;

  const std::shared_ptr<GameplayClient> _client;
  Contexts& _contexts;

 private:
  const std::shared_ptr<const WorldConstants> _world;
};

class BallStateDeserializerSystem final : public StateDeserializerSystem {
 public:
  BallStateDeserializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts,
                              std::shared_ptr<const WorldConstants> world);

 private:
  void CreateBallState(INetworkReader& reader);
};

class PlayerStateDeserializerSystem final : public StateDeserializerSystem {
 public:
  PlayerStateDeserializerSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts,
                                std::shared_ptr<const WorldConstants> world);

 private:
  void CreatePlayerState(INetworkReader& reader);
};

}  // namespace match
