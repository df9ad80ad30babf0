#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterTheGladiator(SystemRegistry&) {}

}  // namespace match::moves
