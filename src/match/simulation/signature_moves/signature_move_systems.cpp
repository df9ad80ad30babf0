#include "match/model/signature_move_type.h"
#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

// The switch has no default, so that the compiler warns if SIGNATURE_MOVES lacks a move.
static void RegisterMove(SignatureMoveType type, SystemRegistry& registry) {
  switch (type) {
#define REGISTER(move) \
  case SignatureMoveType::move: return moves::Register##move(registry);
    SIGNATURE_MOVES(REGISTER)
#undef REGISTER
    case SignatureMoveType::None: return;
  }
}

// Registers the systems of all signature moves, and the order in which they run.
void RegisterSignatureMoveSystems(SystemRegistry& registry) {
#define SYSTEMS(move) #move "Systems",
  static const FeatureOrder features[] = {
      {"SignatureMovesSystems",
       "Signature Moves Systems",
       {SIGNATURE_MOVES(SYSTEMS) "SignatureMovesVisualSystem"}},
  };
#undef SYSTEMS
  RegisterFeatures(registry, features);

  for (const core::EnumMember& move : core::Members<SignatureMoveType>())
    RegisterMove(static_cast<SignatureMoveType>(move.value), registry);
  moves::RegisterStats(registry);
}

}  // namespace match
