/*
 * Builds the whole WAV file in memory, a header of 44 bytes and then the samples, and writes it in
 * one go.
 */
#include "engine/audio/clip.h"

#include "engine/core/files.h"

namespace audio {

void SaveWav(const std::filesystem::path& file, std::span<const float> stereo) {
  std::string bytes;
  // Appends the lowest `size` bytes, low byte first as WAV wants: 1 in two bytes becomes 01 00.
  const auto number = [&](uint32_t value, int size) {
    for (int i = 0; i < size; ++i) bytes += char(value >> (8 * i));
  };
  const auto size = uint32_t(stereo.size() * 2);
  bytes += "RIFF";
  // The 36 bytes are the rest of the header after this field.
  number(36 + size, 4);
  bytes += "WAVEfmt ";
  number(16, 4);
  number(1, 2);  // PCM
  number(2, 2);
  number(SampleRate, 4);
  number(SampleRate * 4, 4);
  number(4, 2);
  number(16, 2);
  bytes += "data";
  number(size, 4);
  // Clamped, as louder samples would wrap around to the opposite sign in 16 bits.
  for (const float sample : stereo)
    number(uint32_t(int32_t(std::lround(std::clamp(sample, -1.f, 1.f) * 32767))), 2);
  core::ReplaceFile(file, bytes);
}

}  // namespace audio
