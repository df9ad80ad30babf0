#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterAdaptable(SystemRegistry&) {}

}  // namespace match::moves
