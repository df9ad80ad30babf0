#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterCantTouchThis(SystemRegistry&) {}

}  // namespace match::moves
