#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

class ArenaAnimationVisual;

// Tells the arena how the match goes for the player at its near end.
class ArenaAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit ArenaAnimationSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void TellPoints(const match::GameStateEntity& score, ArenaAnimationVisual& arena) const;
  void TellEnd(ArenaAnimationVisual& arena) const;

  const ecs::Group<match::GameEntity> _visuals, _players;
  const ecs::Group<match::GameStateEntity> _scores, _rallyStarts, _points, _endGames;
};

}  // namespace presentation
