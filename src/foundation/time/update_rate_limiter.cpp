#include "foundation/time/update_rate_limiter.h"

#include "engine/core/time.h"

namespace foundation {

void UpdateRateLimiter::UpdateFrequency(float frequency) {
  _frequency = _cooldown = 1 / std::max(frequency, 0.1f);
}

bool UpdateRateLimiter::ShouldUpdate() {
  _cooldown += core::Time::UnscaledDelta();
  if (_cooldown < _frequency) return false;
  // Each update is up to a frame late. That mustn't add up, or countdowns skip numbers.
  _cooldown = std::fmod(_cooldown, _frequency);
  return true;
}

}  // namespace foundation
