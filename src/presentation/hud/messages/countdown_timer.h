#pragma once

#include "engine/core/object.h"

namespace presentation {

// The last seconds that a player has left to serve.
class ICountdownTimer {
 public:
  virtual ~ICountdownTimer() = default;
  virtual int32_t Countdown() const = 0;
  virtual void SetCountdown(int32_t seconds) = 0;
  virtual bool Visible() const = 0;
  virtual void SetVisible(bool visible) = 0;
};

}  // namespace presentation
