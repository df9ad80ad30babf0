#pragma once

namespace backend {

class Clock;
struct Player;
struct Services;

// Players are banned whose document has {"ban": {"until", "reason"}}, which operators write.
bool IsBanned(const Player& player, const Clock& clock);

// Throws a Refusal for a banned player, which says until when and why.
void RequireNotBanned(const Player& player, const Services& services);

}  // namespace backend
