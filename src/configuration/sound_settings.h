#pragma once

#include "engine/core/enumeration.h"

namespace configuration {

ENUM(GenderState, int32_t, None, Male, Female, FemaleFrench)

// For each kind of match: the music while players wait for it, as the name of a ui::MusicState, and the voice
// that calls the score.
struct SoundConfiguration {
  std::string FriendlyMatchmakingMusic = "Unchanged", TourMatchmakingMusic = "SearchingForOpponent",
              GrandTourMatchmakingMusic = "SearchingForOpponent",
              TournamentMatchmakingMusic = "SearchingForOpponent";
  std::string FriendlyMatchesUmpireGender = "Male", TourMatchesUmpireGender = "Male",
              GrandTourMatchesUmpireGender = "Male", TournamentMatchesUmpireGender = "Male";
};

struct TutorialBasicAnimationTestConfiguration {
  bool Enabled = false;
};

}  // namespace configuration
