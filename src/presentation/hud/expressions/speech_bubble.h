/*
 * A bubble that shows a line of localized text and takes its arrangement from a SpeechBubbleSetup.
 */
#pragma once

#include "presentation/hud/expressions/bubble.h"

namespace ui {
struct LocalizedString;
class Text;
}  // namespace ui

namespace presentation {

struct SpeechBubbleSetup;

class SpeechBubble : public Bubble {
 public:
  static SpeechBubble& Create();  // hidden

  void SetScale(float scale) override;
  void ShowText(const ui::LocalizedString& text);
  void ApplySetup(const SpeechBubbleSetup& setup);

 protected:
  // The same panel that SetScale resizes, so the base class sees the part that really changes
  // size.
  const ui::RectTransform& Body() const override { return *_speechPanel; }

 private:
  core::Ref<ui::RectTransform> _speechPanel, _background;
  core::Ref<ui::Text> _message;
};

}  // namespace presentation
