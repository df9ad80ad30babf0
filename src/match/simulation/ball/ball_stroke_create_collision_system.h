#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class GameContext;
class GameEntity;

// Lets racket and ball meet at the striker's tick. A client leaves the opponent's strokes to the server.
class BallStrokeCreateCollisionSystem : public ecs::IExecuteSystem {
 public:
  explicit BallStrokeCreateCollisionSystem(GameContext& gameContext);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _balls, _strokers;
};

}  // namespace match
