#pragma once

namespace metagame {
class MetagameSignatureMovesConfig;
}

namespace match {

class GameEntity;
struct ServerSignatureMove;

// Gives a player what their signature move does at its level. Who has no move gets nothing; a move of an
// unknown type is an error.
void AddSignatureMove(GameEntity& player, const ServerSignatureMove& move,
                      const metagame::MetagameSignatureMovesConfig& configs);

}  // namespace match
