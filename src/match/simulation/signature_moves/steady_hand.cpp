#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterSteadyHand(SystemRegistry&) {}

}  // namespace match::moves
