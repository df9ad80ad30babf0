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
  // The same there, or as near as the picture, the display and the buttons allow without hiding a player.
  void PlayAt(core::Vector2 place, core::Vector2 size);
  // The same beside the player whom their parent follows. Where the picture ends too soon they shrink a little, or
  // go to his other side, or over his head if he is about to run there.
  void PlayBesidePlayer(core::Vector2 size, bool onRight, bool runsToOtherSide = false);

 protected:
  void Awake() override;

 private:
  float ShiftOntoScreen() const;

  core::Ref<core::Tween> _running;
  core::Vector2 _home, _place;  // as their parent has them
  float _size = 1;
  float _width = 0;  // none: they stay where they stand, even beyond the picture
};

}  // namespace presentation
