/*
 * Pairs quoted names with the members of the structs for match sounds and for a tutorial switch.
 */
#include "configuration/sound_settings.h"

#include "engine/core/fields.h"

// The umpire's voices are strings here, not GenderState values, so this table doesn't check them.
FIELDS(configuration::SoundConfiguration, {"FriendlyMatchmakingMusic", &R::FriendlyMatchmakingMusic},
       {"TourMatchmakingMusic", &R::TourMatchmakingMusic},
       {"GrandTourMatchmakingMusic", &R::GrandTourMatchmakingMusic},
       {"TournamentMatchmakingMusic", &R::TournamentMatchmakingMusic},
       {"FriendlyMatchesUmpireGender", &R::FriendlyMatchesUmpireGender},
       {"TourMatchesUmpireGender", &R::TourMatchesUmpireGender},
       {"GrandTourMatchesUmpireGender", &R::GrandTourMatchesUmpireGender},
       {"TournamentMatchesUmpireGender", &R::TournamentMatchesUmpireGender})
FIELDS(configuration::TutorialBasicAnimationTestConfiguration, {"Enabled", &R::Enabled})
