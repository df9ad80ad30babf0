#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterBackOnMyFeet(SystemRegistry&) {}

}  // namespace match::moves
