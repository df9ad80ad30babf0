#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterThePioneer(SystemRegistry&) {}

}  // namespace match::moves
