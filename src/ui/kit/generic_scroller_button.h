#pragma once

#include "ui/kit/animated_button.h"

namespace ui {

struct LocalizedString;

// A button that slides in at the edge of a list and leads back to the list's start or to the player's own
// row.
class GenericScrollerButton : public AnimatedButton {
 public:
  enum class Direction : uint8_t { Top, Bottom };

  // The button appears at the edge of `parent` that `direction` names, and rests `offset` away from it.
  static GenericScrollerButton& Create(core::Transform& parent, Direction direction,
                                       const LocalizedString& text, float offset = 24);

  float SlideInSeconds = 0.4f, SlideOutSeconds = 0.4f;

  void Show();
  void Hide(bool animated = true);
  bool IsHidden() const { return !_isShown; }

 private:
  void SlideTo(float place, float seconds, core::Ease ease, std::function<void()> then);

  Direction _direction = Direction::Bottom;
  float _offset = 0;
  bool _isShown = false;
  core::Ref<core::Tween> _slide;
};

}  // namespace ui
