#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "ui/framework/client_services.h"

namespace ui {

// Returns this account's player as for matches on their own device: with their active deck, without boosters.
match::PlayerGameplayProfile DescribePlayer(const Services& services);

}  // namespace ui
