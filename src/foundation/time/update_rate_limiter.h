#pragma once

namespace foundation {

// Lets through one frame in so many, for what needn't be fresh in each. Counts real time, not game time.
class UpdateRateLimiter {
 public:
  explicit UpdateRateLimiter(float frequency) { UpdateFrequency(frequency); }

  void UpdateFrequency(
      float frequency);  // times a second, at least one in 10 s; the next frame is let through
  bool ShouldUpdate();   // ask once a frame

 private:
  float _frequency, _cooldown;  // seconds between updates, and since the last
};

}  // namespace foundation
