#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace ecs {
class Feature;
}

namespace match {

class Contexts;
class GameEntity;

// Simulates entities again, up to the present tick, after the server has reset them to an older state.
class FastForwardSystem : public ecs::IExecuteSystem {
 public:
  FastForwardSystem(Contexts& contexts, ecs::Group<GameEntity> overwritten,
                    std::shared_ptr<ecs::Feature> systems);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _overwritten;
  const std::shared_ptr<ecs::Feature> _systems;
};

// Repeats the local player's recorded inputs for the tick that is simulated again.
class FastForwardInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  explicit FastForwardInputCreatorSystem(Contexts& contexts);
  void Execute() override;

 private:
  void Create(const GameEntity& player);
  bool CanUse(const std::string& boosterId, int32_t ownerId) const;

  Contexts& _contexts;
  const ecs::Group<GameEntity> _localPlayers;
};

}  // namespace match
