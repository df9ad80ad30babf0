#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterTheMagician(SystemRegistry&) {}

}  // namespace match::moves
