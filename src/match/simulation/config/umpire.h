#pragma once

#include "configuration/sound_settings.h"

namespace match {

// Returns which voice calls the score of a match.
configuration::GenderState UmpireOf(const configuration::SoundConfiguration& sound,
                                    std::string_view matchType, std::string_view tourId);

}  // namespace match
