#pragma once

#include "ui/sound/sound_player.h"

namespace ui {

// Each plays the event of its name. Loops end with an event of their own.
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

// The prize wheel, from the thing that sounds.
class WheelAudioCollection : private SoundPlayer {
 public:
  WheelAudioCollection() : SoundPlayer("wheel") {}

#define PLAY(Name) \
  void Name(core::SceneObject& source) const { PostEvent("Wheel" #Name, &source); }
  WHEEL_SOUNDS(PLAY)
#undef PLAY
};

}  // namespace ui
