#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterUnderarmServe(SystemRegistry&) {}

}  // namespace match::moves
