#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Shows on the HUD whether each player's skill is at work. A character with several shows only the first.
class CharacterSkillsVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterSkillsVisualSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _huds, _players;
};

}  // namespace match
