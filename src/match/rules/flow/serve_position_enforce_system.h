#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Before each serve, puts the players where the rules want them and takes the ball out of play.
class ServePositionEnforceSystem : public ecs::IExecuteSystem {
 public:
  explicit ServePositionEnforceSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _goToService;
  const ecs::Group<GameEntity> _servers;
  const ecs::Group<GameEntity> _receivers;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace match
