#pragma once

#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class ProgressBarView;
class RectTransform;

// Slides in when there is more in the piggy bank than the player has seen, counts up, and leaves. A full bank then
// shows itself.
class PiggyBankSlider final : public HomePart {
 public:
  PiggyBankSlider(const HubRef& hub, MainMenuView& home);
  void Present() override { Update(); }
  void Update() override;
  void Dismiss() override;

 private:
  int32_t PercentageFull() const;
  void AnimateFill(int32_t from, int32_t to);
  void OnFinished();

  core::Ref<RectTransform> _slider;
  core::Ref<ProgressBarView> _progressBar;
  int32_t _seenPercentage = 0;
  bool _isAnimating = false;
};

}  // namespace ui
