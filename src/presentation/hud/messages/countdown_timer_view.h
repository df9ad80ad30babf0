/*
 * Declares the countdown's view, whose state lives entirely in its text.
 */
#pragma once

#include "engine/core/behaviour.h"
#include "presentation/hud/messages/countdown_timer.h"

namespace ui {
class Text;
}

namespace presentation {

class CountdownTimerView : public core::Behaviour, public ICountdownTimer {
 public:
  int32_t Countdown() const override;
  void SetCountdown(int32_t seconds) override;
  bool Visible() const override;
  void SetVisible(bool visible) override;

 private:
  // The factory creates the text and stores it here; the methods rely on that.
  friend class GameplayAssetsFactory;
  core::Ref<ui::Text> _countdownText;
};

}  // namespace presentation
