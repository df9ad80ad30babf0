#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Marks the players who won the last point, and whether it was an ace. The mark comes with the intermission:
// that is when clients hear of the point.
class PlayerScoreValidationSystem : public ecs::IExecuteSystem {
 public:
  explicit PlayerScoreValidationSystem(Contexts& contexts);
  void Execute() override;

 private:
  bool CheckAce(const GameEntity& player) const;
  const GameEntity& GetOtherPlayer(const GameEntity& player) const;

  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
