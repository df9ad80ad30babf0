#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;

// Players move inside their walk area only, and not at all while their moves are locked.
class PlayerMoveInputSanitizerSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerMoveInputSanitizerSystem(Contexts& contexts);
  void Execute() override;

 private:
  core::Vector3 Sanitize(int32_t ownerId, core::Vector3 position) const;

  Contexts& _contexts;
  const ecs::Group<InputEntity> _moves;
  const ecs::Group<GameEntity> _savedMoves, _locked;
};

}  // namespace match
