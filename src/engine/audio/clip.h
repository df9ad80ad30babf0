#pragma once

namespace audio {

inline constexpr int SampleRate = 44100;

// One channel of sound, from −1 to 1.
struct Clip {
  std::vector<float> samples;
  bool isLooping = false;
  float Seconds() const { return float(samples.size()) / SampleRate; }
};

// Writes interleaved stereo samples, left first, to a 16-bit WAV file.
void SaveWav(const std::filesystem::path& file, std::span<const float> stereo);

}  // namespace audio
