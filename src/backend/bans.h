#pragma once

namespace backend {

struct Player;
struct Services;

// Operators write {"ban": {"until", "reason"}} into the player's document: that keeps him out.
void RefuseBanned(const Player& player, const Services& services);

}  // namespace backend
