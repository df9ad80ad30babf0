#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class GameEntity;

// Destroys the entities that were to last until here: late in the fixed step for those with FixedLateDestroy,
// late in the frame for those with LateDestroy.
class LateDestroySystem : public ecs::IExecuteSystem {
 public:
  explicit LateDestroySystem(ecs::Group<GameEntity> marked) : _marked(marked) {}
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _marked;
};

}  // namespace match
