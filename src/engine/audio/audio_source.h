#pragma once

#include "engine/audio/clip.h"
#include "engine/core/behaviour.h"

namespace audio {

// Plays a clip at its object's place.
class AudioSource : public core::Behaviour {
 public:
  CLONEABLE(AudioSource)

  std::shared_ptr<const Clip> clip;
  float volume = 1, pitch = 1;
  float near = 0;  // metres within which it has its full volume; 0: distance doesn't matter
  bool playsOnAwake = false;

  void Play();
  void Stop();
  bool IsPlaying() const;

 protected:
  void OnEnable() override;
  void OnDisable() override { Stop(); }

 private:
  uint32_t _playing = 0;
};

}  // namespace audio
