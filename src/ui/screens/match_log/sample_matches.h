#pragma once

#include "metagame/social/battle_log.h"
#include "ui/framework/client_services.h"

namespace ui {

// For the lists of screens: plausible last matches of a player.
std::vector<metagame::BattleLogEntry> SampleMatches(const Services& services);

}  // namespace ui
