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
  // The same there, but not beyond the picture's sides.
  void PlayAt(core::Vector2 place, float width);
  // The same beside the player whom their parent follows, so that they hide neither him nor the ball. They
  // shrink a little, or go to his other side, where the picture ends too soon.
  void PlayBesidePlayer(float width, bool onRight);

 protected:
  void Awake() override;

 private:
  float ShiftOntoScreen() const;

  core::Ref<core::Tween> _running;
  core::Vector2 _place;
  float _size = 1;
  float _width = 0;  // none: they stay where they stand, even beyond the picture
};

}  // namespace presentation
