#pragma once

#include "match/simulation/signature_moves/signature_move.h"

// All moves, in the order in which they run. Each is registered in the file of its name.
// clang-format off
#define SIGNATURE_MOVES(MOVE) \
  MOVE(StrongArm) MOVE(FlyingThroughTheField) MOVE(CantKeepUp) MOVE(CantTouchThis) \
  MOVE(BackOnMyFeet) MOVE(PutOnAShow) MOVE(OneHitOnePoint) MOVE(Hotshot) \
  MOVE(Relentless) MOVE(Resilient) MOVE(Unstoppable) MOVE(Focused) \
  MOVE(NetRusher) MOVE(Sniper) MOVE(EdgeStriker) MOVE(TheClutchPerformer) \
  MOVE(SteadyHand) MOVE(Adaptable) MOVE(TheTiger) MOVE(UnderarmServe) \
  MOVE(TheGladiator) MOVE(TheMagician) MOVE(GoldenBoy) MOVE(ThePioneer) \
  MOVE(Smash360) MOVE(TheBastion) MOVE(TheRockstar)
// clang-format on

namespace match::moves {

#define REGISTER(move) void Register##move(SystemRegistry& registry);
SIGNATURE_MOVES(REGISTER)
#undef REGISTER

void RegisterStats(SystemRegistry& registry);

}  // namespace match::moves
