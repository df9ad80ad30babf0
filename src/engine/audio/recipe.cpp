#include "engine/audio/recipe.h"

#include "engine/core/error.h"
#include "engine/core/fields.h"
#include "engine/core/numbers.h"

FIELDS(audio::Tone, {"Wave", &R::Wave}, {"From", &R::From}, {"To", &R::To}, {"Seconds", &R::Seconds},
       {"Delay", &R::Delay}, {"Gain", &R::Gain}, {"Attack", &R::Attack}, {"Fall", &R::Fall}, {"Low", &R::Low},
       {"LowTo", &R::LowTo}, {"High", &R::High}, {"Tremble", &R::Tremble}, {"TrembleRate", &R::TrembleRate},
       {"Melody", &R::Melody}, {"Beat", &R::Beat})
FIELDS(audio::Recipe, {"Tones", &R::Tones}, {"Loop", &R::Loop})

namespace audio {

namespace {

struct Note {
  float delay, seconds, pitch;
};

// "C#4:0.5": name, octave, beats.
std::vector<Note> ReadMelody(const Tone& tone) {
  std::vector<Note> notes;
  std::istringstream words(tone.Melody);
  float beat = 0;
  for (std::string word; words >> word;) {
    float beats = 1;
    if (const size_t colon = word.find(':'); colon != std::string::npos) {
      beats = std::strtof(word.c_str() + colon + 1, nullptr);
      word.resize(colon);
    }
    if (word != "-") {
      static constexpr std::string_view Names = "C D EF G A B";
      const size_t name = Names.find(word.front());
      if (word.size() < 2 || name == std::string_view::npos ||
          !std::isdigit(static_cast<unsigned char>(word.back())))
        throw core::Format("no note: " + word);
      const int key = (word.back() - '0') * 12 + int(name) + (word[1] == '#' ? 1 : 0);
      notes.push_back({beat * tone.Beat, beats * tone.Beat, 440 * std::exp2(float(key - 57) / 12)});
    }
    beat += beats;
  }
  return notes;
}

void Add(const Tone& tone, float delay, float seconds, float from, float to, float loop,
         std::vector<float>& into) {
  const auto first = size_t(std::max(0.f, delay) * SampleRate),
             count = size_t(std::max(0.f, seconds) * SampleRate);
  if (loop <= 0 && into.size() < first + count) into.resize(first + count);
  if (into.empty()) return;
  uint32_t seed = 0x9e3779b9u ^ uint32_t(first * 31 + count);
  float phase = 0, low = 0, low2 = 0, high = 0;
  for (size_t i = 0; i < count; ++i) {
    const float t = float(i) / float(count), time = float(i) / SampleRate;
    phase += from * std::pow(to / from, t) / SampleRate;
    phase -= std::floor(phase);
    float sample = 0;
    switch (tone.Wave) {
      case Wave::Sine: sample = std::sin(phase * 2 * core::kPi); break;
      case Wave::Triangle: sample = 4 * std::abs(phase - 0.5f) - 1; break;
      case Wave::Square: sample = phase < 0.5f ? 0.7f : -0.7f; break;
      case Wave::Saw: sample = 1.4f * phase - 0.7f; break;
      case Wave::Noise:
        seed ^= seed << 13;
        seed ^= seed >> 17;
        seed ^= seed << 5;
        sample = float(int32_t(seed)) / 2147483648.f;
    }
    if (tone.Low > 0) {  // twice, for a clear edge
      const float cut = core::Lerp(tone.Low, tone.LowTo > 0 ? tone.LowTo : tone.Low, t);
      const float share = 1 - std::exp(-2 * core::kPi * cut / SampleRate);
      low += (sample - low) * share;
      sample = low2 += (low - low2) * share;
    }
    if (tone.High > 0) {
      high += (sample - high) * (1 - std::exp(-2 * core::kPi * tone.High / SampleRate));
      sample -= high;
    }
    float strength = tone.Gain * std::min(1.f, time / std::max(tone.Attack, 1e-4f)) *
                     std::min(1.f, (seconds - time) / 0.01f) * std::exp(-tone.Fall * t);
    if (tone.Tremble > 0)
      strength *= 1 - tone.Tremble * (0.5f + 0.5f * std::sin(time * tone.TrembleRate * 2 * core::kPi));
    into[(first + i) % into.size()] += sample * strength;
  }
}

}  // namespace

Clip Synthesise(const Recipe& recipe) {
  Clip clip;
  clip.isLooping = recipe.Loop > 0;
  if (clip.isLooping) clip.samples.resize(size_t(recipe.Loop * SampleRate));
  for (const Tone& tone : recipe.Tones) {
    if (tone.Melody.empty()) {
      const float from = std::max(tone.From, 1.f);
      Add(tone, tone.Delay, tone.Seconds, from, tone.To > 0 ? tone.To : from, recipe.Loop, clip.samples);
    }
    for (const Note& note : ReadMelody(tone))
      Add(tone, tone.Delay + note.delay, std::max(note.seconds, tone.Seconds), note.pitch, note.pitch,
          recipe.Loop, clip.samples);
  }
  return clip;
}

}  // namespace audio
