/*
 * Maps strokes and skills to localization keys and sends them through ShowStroke or ShowSkill to a
 * single shared effect. The side is worked out anew at each call, so isOpponent must be set before
 * the first word is shown.
 */
#pragma once

#include "engine/core/behaviour.h"
#include "presentation/hud/messages/message_views.h"

namespace presentation {

class StrokeTypeIndicatorVFX;

class StrokeTypeIndicatorView : public core::Behaviour, public IStrokeTypeIndicatorView {
 public:
  bool isOpponent = false;  // the opponent's right is on the left

  void PlayVolleyAnimation(bool hasSkill) override { ShowStroke("attribute_volley_label", hasSkill); }
  void PlayBackhandAnimation(bool hasSkill) override {
    ShowStroke("attribute_backhand_label", hasSkill, true);
  }
  void PlayForehandAnimation(bool hasSkill) override { ShowStroke("attribute_forehand_label", hasSkill); }
  void PlayServeAnimation(bool hasSkill) override { ShowStroke("attribute_serve_label", hasSkill); }
  // Shows whatever number it gets, even a negative one, so a serve without a percentage belongs to
  // the overload above.
  void PlayServeAnimation(bool hasSkill, int32_t swipePercent) override;
  void PlayLuckyAnimation() override { ShowSkill("attribute_lucky_label"); }
  void PlayTopspinAnimation() override { ShowSkill("attribute_topspin_label"); }
  void PlayBackspinAnimation() override { ShowSkill("attribute_backspin_label"); }

  void PlayGoalAnimation() override;
  void PlayOnTargetAnimation() override;
  void PlayMissAnimation() override;
  void PlayBlockedAnimation() override;
  void PlayScoreAnimation(int32_t points, bool isBest) override;
  void PlayAlmostAnimation() override;

 private:
  // The factory fills _strokeTypeIndicatorVfx, which the methods use without a check, so views
  // must be made there.
  friend class GameplayAssetsFactory;
  void ShowStroke(std::string_view key, bool hasSkill, bool isBackhand = false);
  void ShowSkill(std::string_view key);

  core::Ref<StrokeTypeIndicatorVFX> _strokeTypeIndicatorVfx;
};

}  // namespace presentation
