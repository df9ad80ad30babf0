#pragma once

#include "match/ecs/reactive_system.h"
#include "match/model/input_entity.h"

namespace match {

class Contexts;
class GameEntity;

// The player's first stroke ends the extra time that tutorials give for it.
class RemoveDelayStrokeToleranceSystem : public ecs::ReactiveSystem<InputEntity> {
 public:
  explicit RemoveDelayStrokeToleranceSystem(Contexts& contexts);

 private:
  bool Filter(InputEntity& entity) override;
  void ExecuteOn(const std::vector<InputEntity*>& entities) override;

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _tolerant;
};

}  // namespace match
