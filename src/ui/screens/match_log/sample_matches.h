#pragma once

#include "metagame/social/battle_log.h"
#include "ui/framework/client_services.h"

namespace ui {

// Plausible last matches of a player, for the screen lists (screen_list.h).
std::vector<metagame::BattleLogEntry> SampleMatches(const Services& services);

}  // namespace ui
