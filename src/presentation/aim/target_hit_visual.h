/*
 * Declares the component that shows points, multipliers, counts or stroke speeds above a hit
 * target, with one method for each combination of words.
 */
#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/vector.h"

namespace render {
class TextRenderer;
}
namespace ui {
struct LocalizedString;
}

namespace presentation {

// Words that rise from a target that was hit.
class TargetHitVisual : public core::Behaviour {
 public:
  // The methods share the same three texts, so each call cuts short the animation before it.
  void PlayHitAnimation(core::Vector3 position, int32_t pointsBase, int32_t multiplier,
                        const ui::LocalizedString& message, core::Color messageColor);
  // `size` is in the units of the targets' configuration, not in metres.
  void PlayHitAnimationText(core::Vector3 position, const ui::LocalizedString& text, float size);
  void PlayHitAnimationScoreOnly(core::Vector3 position, int32_t points);
  void PlayHitAnimationCount(core::Vector3 position, int32_t hits, size_t targets, float size);  // "1/3"
  void PlayStrokeSpeedTextOnly(core::Vector3 position, const ui::LocalizedString& message);

 protected:
  void Awake() override;

 private:
  using Text = core::Ref<render::TextRenderer>;
  // Shows these words and hides the others.
  void Rise(core::Vector3 position, std::initializer_list<Text> words, float seconds = 1);

  // Created in Awake and reused for each hit.
  Text _textPoints, _textMultiplier, _textShotSpeed;
};

}  // namespace presentation
