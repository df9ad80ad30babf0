#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterGoldenBoy(SystemRegistry&) {}

}  // namespace match::moves
