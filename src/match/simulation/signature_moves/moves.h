#pragma once

#include "match/simulation/signature_moves/signature_move.h"

// One a move, each in the file of its name.
namespace match::moves {

void RegisterStrongArm(SystemRegistry& registry);
void RegisterFlyingThroughTheField(SystemRegistry& registry);
void RegisterCantKeepUp(SystemRegistry& registry);
void RegisterCantTouchThis(SystemRegistry& registry);
void RegisterBackOnMyFeet(SystemRegistry& registry);
void RegisterPutOnAShow(SystemRegistry& registry);
void RegisterOneHitOnePoint(SystemRegistry& registry);
void RegisterHotshot(SystemRegistry& registry);
void RegisterRelentless(SystemRegistry& registry);
void RegisterResilient(SystemRegistry& registry);
void RegisterUnstoppable(SystemRegistry& registry);
void RegisterFocused(SystemRegistry& registry);
void RegisterNetRusher(SystemRegistry& registry);
void RegisterSniper(SystemRegistry& registry);
void RegisterEdgeStriker(SystemRegistry& registry);
void RegisterTheClutchPerformer(SystemRegistry& registry);
void RegisterSteadyHand(SystemRegistry& registry);
void RegisterAdaptable(SystemRegistry& registry);
void RegisterTheTiger(SystemRegistry& registry);
void RegisterUnderarmServe(SystemRegistry& registry);
void RegisterTheGladiator(SystemRegistry& registry);
void RegisterTheMagician(SystemRegistry& registry);
void RegisterGoldenBoy(SystemRegistry& registry);
void RegisterThePioneer(SystemRegistry& registry);
void RegisterSmash360(SystemRegistry& registry);
void RegisterTheBastion(SystemRegistry& registry);
void RegisterTheRockstar(SystemRegistry& registry);

void RegisterStats(SystemRegistry& registry);

}  // namespace match::moves
