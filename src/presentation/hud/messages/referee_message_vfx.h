#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace ui {
struct LocalizedString;
class Text;
}  // namespace ui

namespace presentation {

class WordAnimation;

// The umpire's voice on the screen: one large word at a time.
class RefereeMessageVFX : public core::Behaviour {
 public:
  // Created in its usual place on a parent that fills the screen.
  static RefereeMessageVFX& Create(core::Transform& parent);
  void ShowMessageAnimated(const ui::LocalizedString& message);
  // `point` is where to show the call, counted from the screen's middle.
  void ShowMessageAnimatedOver(const ui::LocalizedString& message, core::Vector2 point);

 private:
  void Show(const ui::LocalizedString& message, core::Vector2 place);

  core::Ref<WordAnimation> _animation;
  core::Ref<ui::Text> _text;
};

}  // namespace presentation
