#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterNetRusher(SystemRegistry&) {}

}  // namespace match::moves
