#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"

namespace presentation {

// Words that jump onto the screen, stay long enough to be read, and fade. Their object rests in between.
class WordAnimation : public core::Behaviour {
 public:
  float restSeconds = 0.9f;  // between coming and going
  float rise = 0;            // how far they climb meanwhile

  // Anew, wherever the last run is.
  void Play();

 protected:
  void Awake() override;

 private:
  core::Ref<core::Tween> _running;
  core::Vector2 _place;
};

}  // namespace presentation
