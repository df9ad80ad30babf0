#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace ui {
struct LocalizedString;
class Text;
}  // namespace ui

namespace presentation {

class WordAnimation;

// The umpire's voice on the screen: one large word at a time.
class RefereeMessageVFX : public core::Behaviour {
 public:
  // In its usual place on a parent that fills the screen.
  static RefereeMessageVFX& Create(core::Transform& parent);
  void ShowMessageAnimated(const ui::LocalizedString& message);

 private:
  core::Ref<WordAnimation> _animation;
  core::Ref<ui::Text> _text;
};

}  // namespace presentation
