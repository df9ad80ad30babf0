#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;
}  // namespace match

namespace presentation {

// Standing, walking, running and side-stepping, as fast as the character moves.
class LegsVisualAnimationSystem : public ecs::IExecuteSystem {
 public:
  explicit LegsVisualAnimationSystem(match::Contexts& contexts,
                                     std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _players;
  const ecs::Group<match::GameStateEntity> _inGame;
};

}  // namespace presentation
