#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// The makers of all signature moves, and the order in which they run.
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
