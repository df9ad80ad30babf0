/*
 * Offers a countdown's seconds and visibility, and stores nothing itself but the reference to the
 * visual's interface.
 */
#pragma once

#include "engine/core/ref.h"

namespace presentation {
class ICountdownTimer;
}

namespace match {

struct CountdownTimerComponent {
  core::Ref<presentation::ICountdownTimer> Visual;

  int32_t Countdown() const;
  void SetCountdown(int32_t seconds);
  bool Visible() const;
  void SetVisible(bool visible);
};

}  // namespace match
