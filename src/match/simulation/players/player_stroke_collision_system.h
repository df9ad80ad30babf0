#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// When racket and ball meet: notes the stroke in the rally's statistics and frees the player.
class PlayerStrokeCollisionSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerStrokeCollisionSystem(Contexts& contexts);
  void Execute() override;

 private:
  void Count(const GameEntity& player) const;

  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _strokers;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace match
