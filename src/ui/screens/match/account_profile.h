#pragma once

#include "match/assembly/data/player_gameplay_profile.h"
#include "ui/framework/client_services.h"

namespace ui {

// This account's player as he plays on his own device: with his active deck, without boosters.
match::PlayerGameplayProfile DescribePlayer(const Services& services);

}  // namespace ui
