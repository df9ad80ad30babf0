#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayConfig;
struct GameplayRemoteConfig;
}  // namespace match

namespace presentation {

// Draws the racket back in time for the planned stroke.
class PrepareAnimationSystem : public ecs::IExecuteSystem {
 public:
  PrepareAnimationSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                         std::shared_ptr<match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _strikers, _others;
};

}  // namespace presentation
