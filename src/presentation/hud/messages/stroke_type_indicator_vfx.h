#pragma once

#include "presentation/hud/messages/rainbow_text_effect.h"

namespace ui {
struct LocalizedString;
}

namespace presentation {

class WordAnimation;

// A word beside the player that names their stroke.
class StrokeTypeIndicatorVFX : public core::Behaviour {
 public:
  static StrokeTypeIndicatorVFX& Create(core::Transform& parent);
  // If a skill of the player's cards has helped, the word is larger and runs through the rainbow, with a "+"
  // if wanted.
  void ShowMessageAnimated(const ui::LocalizedString& message, bool hasSkill, bool showPlus);
  // Shows how a practice shot ended, in still larger letters.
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
