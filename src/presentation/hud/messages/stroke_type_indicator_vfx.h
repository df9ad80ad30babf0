#pragma once

#include "presentation/hud/messages/rainbow_text_effect.h"

namespace ui {
struct LocalizedString;
}

namespace presentation {

class WordAnimation;

// The word for a stroke. With a skill it has a "+" and runs through the rainbow.
class StrokeTypeIndicatorVFX : public core::Behaviour {
 public:
  static StrokeTypeIndicatorVFX& Create(core::Transform& parent);
  void ShowMessageAnimated(const ui::LocalizedString& message, bool hasSkill, bool showPlus);
  // Shows how the shot ended, in larger letters.
  void ShowMessageAnimated(const ui::LocalizedString& message, RainbowTextEffect::ColorMode colorMode,
                           bool showPlus);
  bool onRight = false;  // true: to the player's right on the screen, where the racket isn't

 private:
  void Show(const ui::LocalizedString& message, float size, bool withPlus);

  core::Ref<WordAnimation> _animation;
  core::Ref<ui::Text> _text;
  core::Ref<RainbowTextEffect> _rainbowTextEffect;
};

}  // namespace presentation
