#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterTheTiger(SystemRegistry&) {}

}  // namespace match::moves
