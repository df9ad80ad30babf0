#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterFocused(SystemRegistry&) {}

}  // namespace match::moves
