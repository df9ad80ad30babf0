#pragma once

namespace foundation {

// Skips frames, for updates that aren't needed in each. Counts real time, not game time.
class UpdateRateLimiter {
 public:
  explicit UpdateRateLimiter(float frequency) { UpdateFrequency(frequency); }

  void UpdateFrequency(float frequency);  // times a second, at least 0.1; the next frame always updates
  bool ShouldUpdate();                    // call once a frame

 private:
  float _frequency, _cooldown;  // seconds between updates, and since the last
};

}  // namespace foundation
