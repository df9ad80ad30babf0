#pragma once

#include "ui/sound/sound_player.h"

namespace ui {

// Each name becomes a method that plays its event: PlayCountdown plays "WheelPlayCountdown". Loops end with
// an event of their own.
#define WHEEL_SOUNDS(PLAY)  \
  PLAY(PlayInitialFanfare)  \
  PLAY(PlayCountdown)       \
  PLAY(PlaySpinStartLoop)   \
  PLAY(StopSpinStartLoop)   \
  PLAY(PlaySpinSpeedUpLoop) \
  PLAY(StopSpinSpeedUpLoop) \
  PLAY(PlayStopButton)      \
  PLAY(PlayStopSpinOnPrize) \
  PLAY(PlayRegularPrize)    \
  PLAY(PlayJackpotPrize)

// Sounds of the prize wheel. They come from `source`.
class WheelAudioCollection : private SoundPlayer {
 public:
  WheelAudioCollection() : SoundPlayer("wheel") {}

#define PLAY(Name) \
  void Name(core::SceneObject& source) const { PostEvent("Wheel" #Name, &source); }
  WHEEL_SOUNDS(PLAY)
#undef PLAY
};

}  // namespace ui
