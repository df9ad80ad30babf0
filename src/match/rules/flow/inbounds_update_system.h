#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/team.h"

namespace match {

class Contexts;
class GameContext;
class GameEntity;
class GameStateEntity;

bool TeamIsServing(GameContext& game, Team team);

// Updates the areas where each player's strokes must land and where the player may walk.
class InboundsUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit InboundsUpdateSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _scores;
  const ecs::Group<GameEntity> _players;
};

// For modes without points and serves: the areas are always those of a rally.
class PracticeInboundsUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeInboundsUpdateSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _rules;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
