#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterOneHitOnePoint(SystemRegistry&) {}

}  // namespace match::moves
