#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class Rules;
struct GameplayConfig;

// Lets players react: they start towards the ball once their response time has run out.
class PlayerResponseSystem : public ecs::IExecuteSystem {
 public:
  PlayerResponseSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  // He should have started `overdue` seconds ago.
  void Respond(GameEntity& player, const Rules& rules, float overdue) const;
  // To be there in time, if he can; at most `speed` matters.
  float NeededSpeed(const GameEntity& player, float speed) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameStateEntity> _rules;
};

}  // namespace match
