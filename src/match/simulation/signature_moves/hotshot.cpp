#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterHotshot(SystemRegistry&) {}

}  // namespace match::moves
