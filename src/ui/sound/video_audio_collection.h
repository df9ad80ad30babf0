#pragma once

#include "ui/sound/sound_player.h"

namespace ui {

// Each sound but None has its event, such as "PlayVideoSkip".
ENUM(VideoSound, uint8_t, None, AcademyIntro, Booster, Skip)

// Sounds for videos, which have none of their own.
class VideoAudioCollection : private SoundPlayer {
 public:
  VideoAudioCollection() : SoundPlayer("videos") {}

  void Play(VideoSound sound) const {
    if (sound != VideoSound::None) PostEvent("PlayVideo" + std::string(core::Name(sound)));
  }
  void Stop(VideoSound sound) const {
    if (sound != VideoSound::None) StopEvent("PlayVideo" + std::string(core::Name(sound)));
  }
};

}  // namespace ui
