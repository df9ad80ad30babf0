#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterUnstoppable(SystemRegistry&) {}

}  // namespace match::moves
