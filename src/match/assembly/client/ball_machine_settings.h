#pragma once

#include "match/assembly/client/client_match.h"

namespace match {

// Returns the settings of a match against a ball machine, which runs on this device alone. The player stands
// behind their baseline unless their profile has a position.
ClientMatch::Settings BallMachineSettings(ClientMatchKind kind, PlayerGameplayProfile player,
                                          const std::string& tourId,
                                          const metagame::MetagameConfigCollection& configs);

}  // namespace match
