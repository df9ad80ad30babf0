#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/tween.h"

namespace presentation {

// Words that jump onto the screen, stay long enough to be read, and fade. Their object is inactive in
// between.
class WordAnimation : public core::Behaviour {
 public:
  float restSeconds = 0.9f;  // between coming and going
  float rise = 0;            // how far the words climb in all

  // Plays the words from their beginning, even if they are still showing.
  void Play();
  // Plays the words at `place`, or as near to it as they fit on the screen without covering a player, the
  // score or the buttons.
  void PlayAt(core::Vector2 place, core::Vector2 size);
  // Plays the words beside the player whom their parent follows. If there is too little room, they shrink a
  // little, or go to the player's other side, or over the player's head if `runsToOtherSide`.
  void PlayBesidePlayer(core::Vector2 size, bool onRight, bool runsToOtherSide = false);

 protected:
  void Awake() override;

 private:
  float ShiftOntoScreen() const;

  core::Ref<core::Tween> _running;
  core::Vector2 _home, _place;  // relative to the parent
  float _size = 1;
  float _width = 0;  // 0: the words may lie partly off the screen
};

}  // namespace presentation
