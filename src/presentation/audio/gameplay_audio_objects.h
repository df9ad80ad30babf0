#pragma once

#include "presentation/audio/arena_ambience_audio_collection.h"
#include "presentation/audio/gameplay_audio_collection.h"
#include "presentation/audio/gameplay_vo_audio_collection.h"
#include "presentation/audio/mode_audio_collections.h"

namespace presentation {

// Everything that a match sounds like. A service of its build.
struct GameplayAudioObjects {
  GameplayAudioCollection gameplayAudioPlayer;
  GameplayVOAudioCollection gameplayVoAudioPlayer;
  ArenaAmbienceAudioCollection ambianceAudioPlayer;
  configuration::GenderState umpireGender;
  std::optional<FootballAudioCollection> footballAudioPlayer;  // only where goals count
};

}  // namespace presentation
