#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Chooses between the serving and the rally view, and lets the camera go along with the player.
class CameraSystem : public ecs::IExecuteSystem {
 public:
  CameraSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _cameras, _anchors, _balls;
  const ecs::Group<match::GameStateEntity> _rules;
};

// Shows the side of the court that is served from.
class CameraServingSideSystem : public ecs::IExecuteSystem {
 public:
  explicit CameraServingSideSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _cameras, _anchors;
  const ecs::Group<match::GameStateEntity> _scores;
};

}  // namespace presentation
