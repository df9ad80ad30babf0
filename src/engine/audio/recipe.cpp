/*
 * Renders recipes into samples. Each tone becomes one or more notes, taken from its melody, from
 * random copies or from the tone itself, and each note is added to one shared buffer through an
 * oscillator, filters and an envelope. A single generator with a fixed seed runs through all tones
 * in order, so editing one tone can change the noise and the copies of those after it.
 */
#include "engine/audio/recipe.h"

#include "engine/core/error.h"
#include "engine/core/fields.h"
#include "engine/core/numbers.h"

FIELDS(audio::Tone, {"Wave", &R::Wave}, {"From", &R::From}, {"To", &R::To}, {"Seconds", &R::Seconds},
       {"Delay", &R::Delay}, {"Gain", &R::Gain}, {"Attack", &R::Attack}, {"Fall", &R::Fall}, {"Low", &R::Low},
       {"LowTo", &R::LowTo}, {"High", &R::High}, {"Tremble", &R::Tremble}, {"TrembleRate", &R::TrembleRate},
       {"Melody", &R::Melody}, {"Beat", &R::Beat}, {"Times", &R::Times}, {"Over", &R::Over},
       {"Spread", &R::Spread})
FIELDS(audio::Recipe, {"Tones", &R::Tones}, {"Loop", &R::Loop})

namespace audio {

namespace {

struct Note {
  float delay, seconds, from, to, gain = 1;
};

// Reads notes such as "C#4:0.5": name, octave, beats. "-" is a pause.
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
      // The position in Names is the number of semitones above C: D is at 2, F at 5, B at 11. The
      // spaces stand where the sharps lie.
      const size_t name = Names.find(word.front());
      if (word.size() < 2 || name == std::string_view::npos ||
          !std::isdigit(static_cast<unsigned char>(word.back())))
        throw core::Format("no note: " + word);
      // A4 gives 4 * 12 + 9 = 57 and so exactly 440 Hz, while C4 gives 48, nine semitones lower,
      // or about 261.6 Hz.
      const int key = (word.back() - '0') * 12 + int(name) + (word[1] == '#' ? 1 : 0);
      const float pitch = 440 * std::exp2(float(key - 57) / 12);
      // A note lasts at least `Seconds`, even if it then rings on into the next one. The start of
      // the next note depends on the beats alone.
      notes.push_back({beat * tone.Beat, std::max(beats * tone.Beat, tone.Seconds), pitch, pitch});
    }
    beat += beats;
  }
  return notes;
}

// A xorshift generator. Its state must never be 0, or it would return nothing but 0.
struct Random {
  uint32_t state;
  uint32_t Next() {
    state ^= state << 13;
    state ^= state >> 17;
    return state ^= state << 5;
  }
  // Keeps 24 bits, as many as a float holds exactly, so the result is at least 0 and always below
  // 1.
  float Share() { return float(Next() >> 8) / float(1 << 24); }
};

// A melody takes precedence over From, To and Times. `from` is at least 1 Hz because Add divides
// by it.
std::vector<Note> NotesOf(const Tone& tone, bool isLooping, Random& random) {
  if (!tone.Melody.empty()) return ReadMelody(tone);
  const float from = std::max(tone.From, 1.f), to = tone.To > 0 ? tone.To : from;
  if (tone.Times <= 1) return {{0, tone.Seconds, from, to}};
  std::vector<Note> notes;
  for (int i = 0; i < tone.Times; ++i) {
    // Squaring the moment crowds the copies towards the start: 0.5 becomes a quarter of `Over`.
    // With a Spread of 2, pitches range from half to double.
    const float moment = random.Share(), pitch = std::exp2((random.Share() - 0.5f) * tone.Spread);
    notes.push_back({tone.Over * (isLooping ? moment : moment * moment), tone.Seconds, from * pitch,
                     to * pitch, 0.4f + 0.6f * random.Share()});
  }
  return notes;
}

float FilterCoefficient(float cut) { return 1 - std::exp(-2 * core::kPi * cut / SampleRate); }

void Add(const Tone& tone, const Note& note, bool isLooping, Random& random, std::vector<float>& into) {
  const auto first = size_t(std::max(0.f, tone.Delay + note.delay) * SampleRate);
  auto count = size_t(std::max(0.f, note.seconds) * SampleRate);
  // Without a loop the buffer grows to fit the note. A loop keeps its length, and longer notes
  // wrap around.
  if (!isLooping && into.size() < first + count) into.resize(first + count);
  if (into.empty() || count == 0) return;
  // Noise that fills a whole loop must be seamless: its end overlaps its beginning, and they cross-fade.
  const bool isEndless = isLooping && tone.Wave == Wave::Noise && count >= into.size();
  const size_t overlap = isEndless ? into.size() / 8 : 0;
  // A loop of 8000 samples gets 9000 of noise, the last 1000 of which land on the first 1000.
  if (isEndless) count = into.size() + overlap;
  const float lowTo = tone.LowTo > 0 ? tone.LowTo : tone.Low;
  const float attack = 1 / (std::max(tone.Attack, 1e-4f) * SampleRate), release = 1 / (0.01f * SampleRate);
  // Factors applied once per sample: over the whole note, strength drops to exp(-Fall), about 5%
  // for a Fall of 3, and the pitch arrives at `to`.
  const float fall = std::exp(-tone.Fall / float(count)),
              glide = std::pow(note.to / note.from, 1 / float(count));
  const float highShare = FilterCoefficient(tone.High),
              tremble = tone.TrembleRate * 2 * core::kPi / SampleRate;
  float step = note.from / SampleRate, strength = tone.Gain * note.gain;
  float phase = 0, low = 0, low2 = 0, lowShare = 0, high = 0;
  for (size_t i = 0, at = first % into.size(); i < count; ++i, ++at, step *= glide, strength *= fall) {
    phase += step;
    phase -= std::floor(phase);
    float sample = 0;
    switch (tone.Wave) {
      case Wave::Sine: sample = std::sin(phase * 2 * core::kPi); break;
      case Wave::Triangle: sample = 4 * std::abs(phase - 0.5f) - 1; break;
      case Wave::Square: sample = phase < 0.5f ? 0.7f : -0.7f; break;
      case Wave::Saw: sample = 1.4f * phase - 0.7f; break;
      case Wave::Noise: sample = float(int32_t(random.Next())) / 2147483648.f;
    }
    if (tone.Low > 0) {  // filtered twice, for a sharper edge
      // The cutoff moves slowly enough to be updated every 64 samples, which saves an exponential
      // for each of the others.
      if (i % 64 == 0) lowShare = FilterCoefficient(core::Lerp(tone.Low, lowTo, float(i) / float(count)));
      low += (sample - low) * lowShare;
      sample = low2 += (low - low2) * lowShare;
    }
    if (tone.High > 0) {
      // `high` follows the low frequencies, and taking them away leaves the high ones.
      high += (sample - high) * highShare;
      sample -= high;
    }
    sample *= strength;
    // Where end and beginning overlap, the squares of both factors add up to 1, which keeps the
    // loudness of unrelated noise even. A quarter of the way in they are 0.5 and 0.87.
    if (isEndless)
      sample *= std::sqrt(std::min({float(i), float(count - i), float(overlap)}) / float(overlap));
    else
      sample *= std::min(1.f, float(i) * attack) * std::min(1.f, float(count - i) * release);
    if (tone.Tremble > 0) sample *= 1 - tone.Tremble * (0.5f + 0.5f * std::sin(float(i) * tremble));
    if (at == into.size()) at = 0;
    into[at] += sample;
  }
}

}  // namespace

// Parses the melodies only for the exception and drops the notes, so no samples are made.
void CheckMelodies(const Recipe& recipe) {
  for (const Tone& tone : recipe.Tones) ReadMelody(tone);
}

Clip Synthesise(const Recipe& recipe) {
  Clip clip;
  clip.isLooping = recipe.Loop > 0;
  // The loop's length has to be set before the first Add, which returns at once if the buffer is
  // empty.
  if (clip.isLooping) clip.samples.resize(size_t(recipe.Loop * SampleRate));
  Random random{0x9e3779b9u};
  for (const Tone& tone : recipe.Tones)
    for (const Note& note : NotesOf(tone, clip.isLooping, random))
      Add(tone, note, clip.isLooping, random, clip.samples);
  return clip;
}

}  // namespace audio
