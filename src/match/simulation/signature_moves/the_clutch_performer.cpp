#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterTheClutchPerformer(SystemRegistry&) {}

}  // namespace match::moves
