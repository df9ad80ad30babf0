/*
 * Declares the bubble for a single sprite, which its owner lays out, scales and shows through the
 * Bubble base.
 */
#pragma once

#include "engine/core/color.h"
#include "presentation/hud/expressions/bubble.h"

namespace ui {
class Image;
class Sprite;
}  // namespace ui

namespace presentation {

struct EmojiBubbleSetup;

class EmojiBubble : public Bubble {
 public:
  static EmojiBubble& Create();  // hidden

  void SetScale(float scale) override;
  void ShowEmoji(std::shared_ptr<ui::Sprite> sprite);
  void ShowForfeit(std::shared_ptr<ui::Sprite> sprite);  // `sprite` is a white icon, which gets tinted
  void ApplySetup(const EmojiBubbleSetup& setup);

 protected:
  // The same rectangle that SetScale scales, so the base class works with the scaled body.
  const ui::RectTransform& Body() const override { return *_background; }

 private:
  void Show(std::shared_ptr<ui::Sprite> sprite, float scale, core::Color color);

  // Filled in by Create; the methods use these without a check.
  core::Ref<ui::RectTransform> _background, _triangle;
  core::Ref<ui::Image> _emoji;
};

}  // namespace presentation
