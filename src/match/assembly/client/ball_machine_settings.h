#pragma once

#include "match/assembly/client/client_match.h"

namespace match {

// Of a match against a ball machine, which runs on this device alone. The player stands behind his baseline
// unless his profile says where.
ClientMatch::Settings BallMachineSettings(ClientMatchKind kind, PlayerGameplayProfile player,
                                          const std::string& tourId,
                                          const metagame::MetagameConfigCollection& configs);

}  // namespace match
