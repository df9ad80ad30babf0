#pragma once

namespace audio {

inline constexpr int SampleRate = 44100;

// One channel of sound, from −1 to 1.
struct Clip {
  std::vector<float> samples;
  bool isLooping = false;
  float Seconds() const { return float(samples.size()) / SampleRate; }
};

// Stereo samples, left first, as a file of 16 bits each.
void SaveWav(const std::filesystem::path& file, std::span<const float> stereo);

}  // namespace audio
