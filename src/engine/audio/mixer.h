#pragma once

#include "engine/audio/clip.h"

namespace audio {

// What a voice sounds like from now on. Changes glide over a few milliseconds, so that nothing clicks.
struct VoiceSettings {
  float left = 1, right = 1;
  float pitch = 1;
  bool isPaused = false;
  float fade = 0;  // seconds that this change takes
};

// Adds up voices. The game starts, changes and ends them from its thread; another one may ask for the sum.
// Neither waits for more than a swap of two lists.
class Mixer {
 public:
  using Voice = uint32_t;  // 0: none

  Voice Start(std::shared_ptr<const Clip> clip, const VoiceSettings& settings, float seconds = 0);
  void Change(Voice voice, const VoiceSettings& settings);
  void Stop(Voice voice, float fade = 0);

  // Adds nothing up when there is no room: takes notice of what was asked, no more.
  void Mix(std::span<float> stereo);

 private:
  struct Order {
    enum class Kind : uint8_t { Start, Change, Stop } kind;
    Voice voice;
    std::shared_ptr<const Clip> clip;
    VoiceSettings settings;
    double position = 0;
  };
  struct Playing {
    Voice voice;
    std::shared_ptr<const Clip> clip;
    double position;
    VoiceSettings now, goal;
    float strength = 1, strengthGoal = 1;  // 0 while paused or stopped
    float glide = 0;                       // samples left until all goals are reached
    bool isEnding = false;
  };
  void TakeOrders();
  bool Add(Playing& one, std::span<float> stereo);
  void Limit(std::span<float> stereo);

  std::mutex _mutex;
  std::vector<Order> _orders;  // under the mutex
  std::vector<Order> _taken;   // the mixing thread's own, like all below
  std::vector<Playing> _playing;
  float _peak = 0;  // of late
  std::atomic<uint32_t> _last = 0;
};

}  // namespace audio
