#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;
struct GameplayRemoteConfig;

// The faster the swipe, the sooner its ball lands: between the longest flight and the shortest one that
// clears the net and that the character has the power for.
class SwipeTimeToLandSystem : public ecs::IExecuteSystem {
 public:
  SwipeTimeToLandSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                        std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  float GetContextMinTimeToLand(core::Vector3 target, float maxShotSpeed, float radiusInFlight,
                                core::Vector3 strokePoint, float netHeight) const;

  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<GameEntity> _balls, _strokers;
  const ecs::Group<GameStateEntity> _rules;
};

}  // namespace match
