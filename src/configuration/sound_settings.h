#pragma once

#include "engine/core/enumeration.h"

namespace configuration {

ENUM(GenderState, int32_t, None, Male, Female, FemaleFrench)

// The music while players wait for a match, by the name of its ui::MusicState, and who calls the score: for
// each kind of match.
struct SoundConfiguration {
  std::string FriendlyMatchmakingMusic = "Unchanged", TourMatchmakingMusic = "SearchingForOpponent",
              GrandTourMatchmakingMusic = "SearchingForOpponent",
              TournamentMatchmakingMusic = "SearchingForOpponent";
  std::string FriendlyMatchesUmpireGender = "Male", TourMatchesUmpireGender = "Male",
              GrandTourMatchesUmpireGender = "Male", TournamentMatchesUmpireGender = "Male";

  static GenderState ParseGender(const std::string& name) {
    return core::Parse<GenderState>(name).value_or(GenderState::Male);
  }
};

struct TutorialBasicAnimationTestConfiguration {
  bool Enabled = false;
};

}  // namespace configuration
