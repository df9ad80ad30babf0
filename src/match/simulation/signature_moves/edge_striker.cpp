#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterEdgeStriker(SystemRegistry&) {}

}  // namespace match::moves
