#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(GenderState, int32_t, None, Male, Female, FemaleFrench)

// Who calls the score, by the kind of match. The online services may set others.
struct SoundConfiguration {
  GenderState FriendlyMatchesUmpire = GenderState::Male, TourMatchesUmpire = GenderState::Male,
              GrandTourMatchesUmpire = GenderState::Male, TournamentMatchesUmpire = GenderState::Male;

  GenderState GenderStateFromMatchType(std::string_view matchType, std::string_view tourId) const;
};

}  // namespace match
