#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterFlyingThroughTheField(SystemRegistry&) {}

}  // namespace match::moves
