#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct RandomBuffStats;

// Draws one of a character's buffs for each point.
class CharacterRandomBuffSkillSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterRandomBuffSkillSystem(Contexts& contexts);
  void Execute() override;

  static void ApplyBuffs(GameEntity& player, const RandomBuffStats& stats);  // in place of earlier ones

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameStateEntity> _serves;
};

}  // namespace match
