#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// A player who missed in a minigame drops his shoulders, once.
class MinigameVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit MinigameVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _losers;
};

}  // namespace presentation
