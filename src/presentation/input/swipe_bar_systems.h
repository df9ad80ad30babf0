#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
class InputEntity;
}  // namespace match

namespace presentation {

// Fills the swipe bar with the speed of the stroke being aimed.
class SwipeBarValueSystem : public ecs::IExecuteSystem {
 public:
  SwipeBarValueSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                      const std::shared_ptr<match::GameplayRemoteConfig>& remoteConfig);
  void Execute() override;

 private:
  const std::shared_ptr<const match::GameplayConfig> _config;
  const float _maxTimeToLand;
  const ecs::Group<match::GameEntity> _players, _bars, _balls;
};

// Shows the swipe bar while the local player serves or receives, and rates each swipe with a word.
class SwipeBarSystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeBarSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _inPlay, _outOfPlay, _visible, _hidden;
  const ecs::Group<match::InputEntity> _touchEnded;
};

// Gives the swipe bar the colour at the head of the swipe's trail.
class SwipeBarColorSystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeBarColorSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _bars;
};

// How hard a stroke is, from 0 for the slowest to 1 for the fastest that the rules allow.
float NormalizedSpeedOf(float timeToLand, float minTimeToLand, float maxTimeToLand);

}  // namespace presentation
