#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterRelentless(SystemRegistry&) {}

}  // namespace match::moves
