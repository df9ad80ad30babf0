#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterSmash360(SystemRegistry&) {}

}  // namespace match::moves
