#include "foundation/time/update_rate_limiter.h"

#include "engine/core/time.h"

namespace foundation {

void UpdateRateLimiter::UpdateFrequency(float frequency) {
  _frequency = 1 / std::max(frequency, 0.1f);
  _cooldown = std::numeric_limits<float>::max();
}

bool UpdateRateLimiter::ShouldUpdate() {
  if (_frequency < _cooldown) {
    _cooldown = 0;
    return true;
  }
  _cooldown += core::Time::UnscaledDelta();
  return false;
}

}  // namespace foundation
