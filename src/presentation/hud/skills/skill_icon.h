#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"

namespace ui {
class Image;
class Sprite;
}  // namespace ui

namespace presentation {

// One of the small plates under a player's stamina.
class SkillIcon : public core::Behaviour {
 public:
  static constexpr float Size = 48;
  static SkillIcon& Create(core::Transform& parent, std::string name, std::string_view sprite);

  enum class State : uint8_t { Ready, On, Inactive };
  State Shown() const { return _state; }
  bool IsActiveOrPending() const { return _state == State::On || _pending; }

  // Turns the icon on after `delay` seconds, unless Show is called first. While it is on, the icon shows
  // `sprite`, if given.
  void TurnOn(float delay = 0, std::string_view sprite = "");
  void Show(State state);

 private:
  core::Ref<ui::Image> _plate, _sign, _glow;
  std::shared_ptr<ui::Sprite> _ownSign;  // shown unless TurnOn got another sprite
  core::Ref<core::Tween> _pending;
  State _state = State::Ready;
};

}  // namespace presentation
