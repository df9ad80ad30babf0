#pragma once

#include <gtest/gtest.h>

#include "engine/audio/sound_engine.h"

namespace audio::testing {

// Returns the peak volume of the game's next seconds.
inline float Listen(float seconds = 1) {
  std::vector<float> stereo(size_t(seconds * SampleRate) * 2);
  SoundEngine::Get().Render(stereo);
  return std::abs(*std::ranges::max_element(stereo, {}, [](float sample) { return std::abs(sample); }));
}

inline void Silence() {
  SoundEngine::Get().StopAll();
  SoundEngine::Get().Update(1);
  Listen(0.1f);
}

// Expects `play` to cause a sound that is audible but not too loud.
inline void ExpectSound(std::string_view name, const std::function<void()>& play) {
  constexpr float quietest = 0.16f, loudest = 0.9f;
  Silence();
  play();
  const float peak = Listen();
  EXPECT_GT(peak, quietest) << name;
  EXPECT_LT(peak, loudest) << name;
}

template <class E, class F>
void ExpectSoundForEach(std::string_view what, F&& play) {
  for (const core::EnumMember& member : core::Members<E>())
    ExpectSound(std::string(what) + std::string(member.name), [&] { play(E(member.value)); });
}

}  // namespace audio::testing
