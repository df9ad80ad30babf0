#include "match/simulation/signature_moves/moves.h"

namespace match::moves {

void RegisterPutOnAShow(SystemRegistry&) {}

}  // namespace match::moves
