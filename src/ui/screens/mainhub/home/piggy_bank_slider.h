#pragma once

#include "metagame/shop/piggy_bank.h"
#include "ui/screens/mainhub/home/home_part.h"

namespace ui {

class ProgressBarView;
class RectTransform;

// Slides in when there is more in the piggy bank than the player has seen, counts up, and leaves. If the bank
// is full, its popup follows.
class PiggyBankSlider final : public HomePart {
 public:
  PiggyBankSlider(const HubRef& hub, MainMenuView& home);
  void Present() override { Update(); }
  void Update() override;
  void Dismiss() override;

 private:
  struct Filling {
    int32_t Percentage;
    metagame::PiggyBankState State;
  };
  Filling CurrentFilling() const;
  void AnimateFill(const Filling& before, int32_t to);
  void OnFinished();

  core::Ref<RectTransform> _slider;
  core::Ref<ProgressBarView> _progressBar;
  Filling _seen;
  bool _isAnimating = false;
};

}  // namespace ui
