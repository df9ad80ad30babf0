#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterResilient(SystemRegistry&) {}

}  // namespace match::moves
