#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterTheRockstar(SystemRegistry&) {}

}  // namespace match::moves
