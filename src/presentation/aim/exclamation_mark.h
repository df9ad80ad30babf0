#pragma once

#include "engine/core/behaviour.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Warns of a ball that is hard to return.
class ExclamationMark : public core::Behaviour {
 public:
  int32_t MinScoreToShow() const { return _minScoreToShow; }  // balls with a higher score are easy
  void SetVisible(bool visible);

 private:
  int32_t _minScoreToShow = 70;
};

class ExclamationMarkVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit ExclamationMarkVisibilitySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _marks, _balls;
};

// Keeps it over the receiver's head.
class ExclamationMarkPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit ExclamationMarkPositionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _receivers;
};

}  // namespace presentation
