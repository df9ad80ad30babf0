#pragma once

#include "engine/audio/clip.h"
#include "engine/core/enumeration.h"

namespace audio {

ENUM(Wave, uint8_t, Sine, Triangle, Square, Saw, Noise)

// One voice of a recipe: a tone that glides, or noise, through an envelope and filters.
struct Tone {
  audio::Wave Wave = audio::Wave::Sine;
  float From = 440, To = 0;  // Hz; 0: stays
  float Seconds = 0.2f, Delay = 0;
  float Gain = 1;
  float Attack = 0.003f;     // seconds up to full strength
  float Fall = 3;            // how steeply it dies away; 0: it holds until its last hundredth of a second
  float Low = 0, LowTo = 0;  // Hz above which it is dampened, at its beginning and end; 0: not
  float High = 0;            // Hz below which it is dampened
  float Tremble = 0, TrembleRate = 6;  // share of the strength, Hz
  // Notes in place of From: "C4 E4 G4:2 -", each a beat long or as long as it says. Beat is in seconds.
  std::string Melody;
  float Beat = 0.25f;
  // Many in place of one, as in a crowd: Times of them begin at random within the first Over seconds, most of
  // them early unless it loops, their pitches up to Spread octaves apart.
  int Times = 1;
  float Over = 1, Spread = 0;
};

struct Recipe {
  std::vector<Tone> Tones;
  float Loop = 0;  // seconds of a round; what lasts longer runs on into the next one. 0: no loop
};

// The same recipe always gives the same samples. Throws core::Format for a melody that isn't one.
Clip Synthesise(const Recipe& recipe);
void CheckMelodies(const Recipe& recipe);

}  // namespace audio
