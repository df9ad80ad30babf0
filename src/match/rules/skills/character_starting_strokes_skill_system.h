#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct RallyCounterComponent;

// With some luck a character starts a point with a few stronger forehands and serves.
class CharacterStartingStrokesSkillSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterStartingStrokesSkillSystem(Contexts& contexts);
  void Execute() override;

 private:
  void HandleRallyStart(GameEntity& player, const RallyCounterComponent& rallies) const;
  void HandleStroke(GameEntity& player) const;
  bool CanActivateSkill(const GameEntity& player) const;
  static void ActivateSkill(GameEntity& player);
  static void DeactivateSkill(GameEntity& player);

  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
  const ecs::Group<GameStateEntity> _starts, _ends;
};

}  // namespace match
