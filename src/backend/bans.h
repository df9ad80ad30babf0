#pragma once

namespace backend {

class Clock;
struct Player;
struct Services;

// True while a ban lasts. Operators write it into the player's document: {"ban": {"until", "reason"}}.
bool IsBanned(const Player& player, const Clock& clock);

// Throws a Refusal for a banned player, which says until when and why.
void RequireNotBanned(const Player& player, const Services& services);

}  // namespace backend
