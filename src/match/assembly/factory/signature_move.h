#pragma once

namespace metagame {
class MetagameSignatureMovesConfig;
}

namespace match {

class GameEntity;
struct ServerSignatureMove;

// Gives a player what their signature move does at its level. No-op if the player has no move. Throws for a
// move of an unknown type.
void AddSignatureMove(GameEntity& player, const ServerSignatureMove& move,
                      const metagame::MetagameSignatureMovesConfig& configs);

}  // namespace match
