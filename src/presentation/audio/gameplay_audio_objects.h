#pragma once

#include "presentation/audio/arena_ambience_audio_collection.h"
#include "presentation/audio/gameplay_audio_collection.h"
#include "presentation/audio/gameplay_vo_audio_collection.h"
#include "presentation/audio/mode_audio_collections.h"

namespace presentation {

// All sounds of a match. Systems get them from the services of the match's build.
struct GameplayAudioObjects {
  GameplayAudioCollection gameplayAudioPlayer;
  GameplayVOAudioCollection gameplayVoAudioPlayer;
  ArenaAmbienceAudioCollection ambianceAudioPlayer;
  configuration::GenderState umpireGender;
  std::optional<FootballAudioCollection> footballAudioPlayer;  // only in matches with goals
};

}  // namespace presentation
