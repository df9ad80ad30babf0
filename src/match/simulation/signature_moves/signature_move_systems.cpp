#include "match/simulation/signature_moves/signature_move_systems.h"

#include "match/simulation/signature_moves/moves.h"

namespace match {

void RegisterSignatureMoveSystems(SystemRegistry& registry) {
#define SYSTEMS(move) #move "Systems",
  static const FeatureOrder features[] = {
      {"SignatureMovesSystems",
       "Signature Moves Systems",
       {SIGNATURE_MOVES(SYSTEMS) "SignatureMovesVisualSystem"}},
  };
#undef SYSTEMS
  RegisterFeatures(registry, features);

#define REGISTER(move) moves::Register##move(registry);
  SIGNATURE_MOVES(REGISTER)
#undef REGISTER
  moves::RegisterStats(registry);
}

}  // namespace match
