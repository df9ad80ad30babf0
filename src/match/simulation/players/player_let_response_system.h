#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// The same for a ball that touched the net: players run to where it goes now, or will once they react.
class PlayerLetResponseSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerLetResponseSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _running;
  const ecs::Group<GameEntity> _reacting;
};

}  // namespace match
