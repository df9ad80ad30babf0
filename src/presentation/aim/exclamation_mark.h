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
  int32_t MinScoreToShow() const { return _minScoreToShow; }  // balls with a higher score are easy
  void SetVisible(bool visible);

 private:
  int32_t _minScoreToShow = 70;
};

// How the mark looks: it pulses, in one colour and white.
class ExclamationVisual : public core::Behaviour {
 public:
  void SetSpeed(float speed);  // of its pulse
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
