/*
 * Offers one call for each moment of a signature move and hands the moment's word to a shared
 * Play, which puts it at the end of the event's name.
 */
#pragma once

#include "match/model/sm_sfx_type.h"
#include "ui/sound/sound_player.h"

namespace presentation {

// Private inheritance keeps the base's own calls out of callers' reach.
class SignatureMovesAudioCollection : private ui::SoundPlayer {
 public:
  using Source = core::SceneObject*;
  SignatureMovesAudioCollection() : SoundPlayer("modes") {}

  void PlayHit(Source player, match::SmSfxType type) const { Play("Hit", player, type); }
  void PlayStart(Source player, match::SmSfxType type) const { Play("Start", player, type); }
  void PlayStack(Source player, match::SmSfxType type) const { Play("Stack", player, type); }

 private:
  void Play(std::string_view moment, Source player, match::SmSfxType type) const;
};

}  // namespace presentation
