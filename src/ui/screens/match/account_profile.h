#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "ui/framework/client_services.h"

namespace ui {

// Describes this account's player for a match on their own device: with the active deck, without boosters.
match::PlayerGameplayProfile DescribePlayer(const Services& services);

}  // namespace ui
