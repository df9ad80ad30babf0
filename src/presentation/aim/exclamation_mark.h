#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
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
  int32_t MinScoreToShow() const { return _minScoreToShow; }  // the mark shows for balls up to this score
  void SetVisible(bool visible);

 private:
  int32_t _minScoreToShow = 70;
};

// The look of the mark: it pulses, in white and one other colour.
class ExclamationVisual : public core::Behaviour {
 public:
  void SetSpeed(float speed);  // of the pulse
  void SetInsideColor(core::Color color) { Paint(color, core::Color::White); }
  void SetBorderColor(core::Color color) { Paint(core::Color::White, color); }

 private:
  void Paint(core::Color inside, core::Color border);
};

class ExclamationMarkVisibilitySystem : public ecs::IExecuteSystem {
 public:
  explicit ExclamationMarkVisibilitySystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _marks, _balls;
};

// Keeps the exclamation mark over the receiver's head.
class ExclamationMarkPositionSystem : public ecs::IExecuteSystem {
 public:
  explicit ExclamationMarkPositionSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _receivers;
};

}  // namespace presentation
