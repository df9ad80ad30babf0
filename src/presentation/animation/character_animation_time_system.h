#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayConfig;
struct GameplayRemoteConfig;
struct StrokingComponent;
}  // namespace match

namespace presentation {

// Moves arms by the match's clock: the racket is drawn back when the ball is due, and at the ball when they
// meet; so is the hand that bounces it before a serve.
class CharacterAnimationTimeSystem : public ecs::IExecuteSystem {
 public:
  CharacterAnimationTimeSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                               std::shared_ptr<match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  float PartOfSwing(const match::StrokingComponent& stroke, float tick) const;

  const match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::GameEntity> _preparing, _swinging, _bouncing, _fakes;
};

}  // namespace presentation
