#pragma once

namespace backend {

struct Player;
struct Services;

// Throws a Refusal for a player whose document has {"ban": {"until", "reason"}}, which operators write.
void RequireNotBanned(const Player& player, const Services& services);

}  // namespace backend
