#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
struct GameplayConfig;

// Plans where players go after a stroke to wait for the ball's return: on the line from the court's middle to
// where the stroke lands.
class PendingAutomaticWalkSystem : public ecs::IExecuteSystem {
 public:
  PendingAutomaticWalkSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void Plan(GameEntity& player, const GameEntity& ball) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _collisions;
};

}  // namespace match
