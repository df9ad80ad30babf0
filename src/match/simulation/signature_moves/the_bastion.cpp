#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterTheBastion(SystemRegistry&) {}

}  // namespace match::moves
