#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterSniper(SystemRegistry&) {}

}  // namespace match::moves
