#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/rules/input/swipe_source.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;

// Records the touches of swipes while a point is played.
class SwipeCaptureSystem : public ecs::IExecuteSystem {
 public:
  explicit SwipeCaptureSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _swipes, _swipers;
  const ecs::Group<InputEntity> _began, _moved, _hold, _ended;
  const ecs::Group<GameStateEntity> _pauses;
};

// Brings taps and the samples of swipes into the match.
class InputHandlerSystem : public ecs::IExecuteSystem {
 public:
  InputHandlerSystem(Contexts& contexts, std::shared_ptr<ISwipeSource> source);
  void Execute() override;

 private:
  void Create(const RawInput& sample) const;

  Contexts& _contexts;
  const std::shared_ptr<ISwipeSource> _source;
  SwipeCaptureSystem _capture;
  const ecs::Group<InputEntity> _began, _ended;
  const core::Connection _tapped, _doubleTapped;
};

}  // namespace match
