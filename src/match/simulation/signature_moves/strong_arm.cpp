#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterStrongArm(SystemRegistry&) {}

}  // namespace match::moves
