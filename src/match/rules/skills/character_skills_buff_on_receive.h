#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/stroke_type.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// The skills of a character, which act when they are due to receive the opponent's ball. The string's skills
// have acted by then.
class CharacterSkillsBuffOnReceive : public ecs::IExecuteSystem {
 public:
  CharacterSkillsBuffOnReceive(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void GiveCatches(GameEntity& player) const;
  void GiveCounters(GameEntity& player, StrokeType against) const;
  static void GiveCriticalBonus(GameEntity& player);
  static void GiveSpin(GameEntity& player);

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace match
