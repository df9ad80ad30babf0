#pragma once

#include "engine/audio/clip.h"
#include "engine/core/enumeration.h"

namespace audio {

ENUM(Wave, uint8_t, Sine, Triangle, Square, Saw, Noise)

// One voice of a recipe: a tone that glides, or noise, through an envelope and filters.
struct Tone {
  audio::Wave Wave = audio::Wave::Sine;
  float From = 440, To = 0;  // Hz; without `To`, the pitch stays the same
  float Seconds = 0.2f, Delay = 0;
  float Gain = 1;
  float Attack = 0.003f;     // seconds up to full strength
  float Fall = 3;            // how steeply it dies away; 0: it holds until its last hundredth of a second
  float Low = 0, LowTo = 0;  // Hz above which it is dampened, at its beginning and end; 0: never
  float High = 0;            // Hz below which it is dampened
  float Tremble = 0, TrembleRate = 6;  // how far the strength wavers (a share of it), and how often (Hz)
  // Notes instead of From, such as "C4 E4 G4:2 -": name, octave and length in beats, one by default. "-" is a
  // rest. Beat is in seconds.
  std::string Melody;
  float Beat = 0.25f;
  // Repeats the tone, for sounds such as a crowd's. `Times` copies begin at random within the first `Over`
  // seconds, with pitches up to `Spread` octaves apart. Most copies begin early, unless the recipe loops.
  int Times = 1;
  float Over = 1, Spread = 0;
};

struct Recipe {
  std::vector<Tone> Tones;
  float Loop = 0;  // length of the loop in seconds; longer tones run on into the next round. 0: no loop
};

// The same recipe always gives the same samples. Throws core::Format if a melody is malformed.
Clip Synthesise(const Recipe& recipe);
void CheckMelodies(const Recipe& recipe);

}  // namespace audio
