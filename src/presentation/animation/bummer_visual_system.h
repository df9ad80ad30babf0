#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Who lost the point shows it until the next one is played. A miss in a minigame counts as one.
class BummerVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit BummerVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _players;
  const ecs::Group<match::GameStateEntity> _points, _inPlay;
};

}  // namespace presentation
