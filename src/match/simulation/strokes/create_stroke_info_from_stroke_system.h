#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// The server computes each player's stroke anew from its swipe. Bots bring finished strokes, and so do the
// approved inputs of a replay.
class CreateStrokeInfoFromStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit CreateStrokeInfoFromStrokeSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
