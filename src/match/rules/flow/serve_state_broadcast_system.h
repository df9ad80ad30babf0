#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// At each serve everyone gets the whole state of players and balls, which the set-up moves at once. Players
// drop their predictions with it.
class ServeStateBroadcastSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeStateBroadcastSystem(Contexts& contexts);
  void Execute() override;

 private:
  void SendTo(int32_t recipient, bool wipeout);

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _serve;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _spectators;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _boosters;
};

}  // namespace match
