#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/config/gameplay_config.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
}  // namespace match

namespace presentation {

class InputThrottle;

// Lets the swipe's line follow the finger.
class SwipeVisualSystem : public ecs::IExecuteSystem {
 public:
  SwipeVisualSystem(match::Contexts& contexts, std::shared_ptr<InputThrottle> throttle);
  void Execute() override;

 private:
  void UpdatePosition(match::GameEntity& swipe);

  const std::shared_ptr<InputThrottle> _throttle;
  const ecs::Group<match::GameEntity> _enabled, _visible, _expired;
  const ecs::Group<match::GameStateEntity> _running;
};

// Colours it by the swipe's speed.
class SwipeColorVisualSystem : public ecs::IExecuteSystem {
 public:
  SwipeColorVisualSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config,
                         std::shared_ptr<InputThrottle> throttle);
  void Execute() override;

 private:
  const std::shared_ptr<const match::GameplayConfig> _config;
  const std::shared_ptr<InputThrottle> _throttle;
  const ecs::Group<match::GameEntity> _enabled, _swipes;
};

// Shakes it when the stroke came too late.
class LateSwipeVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit LateSwipeVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _visible;
  const ecs::Group<match::InputEntity> _late;
};

class SwipeEnableVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeEnableVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _feedback;
};

// Shows what answers a touch while it lasts, and a little longer after a stroke.
class TouchFeedbackVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit TouchFeedbackVisibilitySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _savedStrokes, _enabled, _visibleWithTimer, _visibleWithoutTimer,
      _expired;
  const ecs::Group<match::InputEntity> _began, _ended;
};

}  // namespace presentation
