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

// Carries the drawing back of the racket to its end just when the ball is due.
class CharacterAnimationTimeSystem : public ecs::IExecuteSystem {
 public:
  CharacterAnimationTimeSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                               std::shared_ptr<match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _strikers;
};

}  // namespace presentation
