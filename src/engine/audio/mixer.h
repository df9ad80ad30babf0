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

// Adds up voices. The game thread starts, changes and stops them, while another thread may call Mix. They
// block each other only for as long as it takes to swap two lists.
class Mixer {
 public:
  using Voice = uint32_t;  // 0: none

  // `seconds` is where in the clip to start.
  Voice Start(std::shared_ptr<const Clip> clip, const VoiceSettings& settings, float seconds = 0);
  void Change(Voice voice, const VoiceSettings& settings);
  void Stop(Voice voice, float fade = 0);

  // Fills `stereo` with the sum of all voices. If `stereo` is empty, only carries out the calls of Start,
  // Change and Stop.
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
  void ApplyOrders();
  bool Add(Playing& one, std::span<float> stereo);
  void Limit(std::span<float> stereo);

  std::mutex _mutex;
  std::vector<Order> _orders;  // guarded by _mutex
  std::vector<Order> _taken;   // only for the mixing thread, like _playing and _peak
  std::vector<Playing> _playing;
  float _peak = 0;  // recent maximum
  std::atomic<uint32_t> _last = 0;
};

}  // namespace audio
