#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"
#include "engine/core/ref.h"

namespace ui {
class Image;
class Text;
}  // namespace ui

namespace presentation {

// How hard the swipe will hit, beside the court. All ratios are shares of the bar's height.
class SwipeSpeedBar : public core::Behaviour {
 public:
  void Show();
  void Hide();  // after a moment

  void SetRatio(float ratio, float vazadoRatio);  // speed of the stroke, and of the swipe before any loss
  void SetColor(core::Color color);
  // SetHachuratedRatio hatches the speed that the stroke loses. SetHachuratedRatioTop hatches the speeds that
  // no stroke can reach for this ball.
  void SetHachuratedRatio(float nssUsed, float nssOriginal);
  void SetHachuratedRatioTop(float topPercentage);
  void HideHachuratedRatioTop();

  void TriggerFeedback();  // rates the finished swipe with a word, such as "Hard!"
  static const char* Verdict(float ratio);

 protected:
  void Awake() override;

 private:
  void HideHachurated();

  core::Ref<ui::Image> _imageBar, _imageBarVazada, _hachuratedBar, _hachuratedBarTop;
  core::Ref<ui::Text> _textFeedback;
  core::Ref<core::RunningRoutine> _hiding;
  core::Color _color;
  float _ratio = 0;
};

}  // namespace presentation
