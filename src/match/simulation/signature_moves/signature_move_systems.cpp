#include "match/simulation/signature_moves/signature_move_systems.h"

#include "match/simulation/signature_moves/moves.h"

namespace match {

void RegisterSignatureMoveSystems(SystemRegistry& registry) {
  static const FeatureOrder features[] = {
      {"SignatureMovesSystems",
       "Signature Moves Systems",
       {"StrongArmSystems",      "FlyingThroughTheFieldSystems",
        "CantKeepUpSystems",     "CantTouchThisSystems",
        "BackOnMyFeetSystems",   "PutOnAShowSystems",
        "OneHitOnePointSystems", "HotshotSystems",
        "RelentlessSystems",     "ResilientSystems",
        "UnstoppableSystems",    "FocusedSystems",
        "NetRusherSystems",      "SniperSystems",
        "EdgeStrikerSystems",    "TheClutchPerformerSystems",
        "SteadyHandSystems",     "AdaptableSystems",
        "TheTigerSystems",       "UnderarmServeSystems",
        "TheGladiatorSystems",   "TheMagicianSystems",
        "GoldenBoySystems",      "ThePioneerSystems",
        "Smash360Systems",       "TheBastionSystems",
        "TheRockstarSystems",    "SignatureMovesVisualSystem"}},
  };
  RegisterFeatures(registry, features);

  moves::RegisterStrongArm(registry);
  moves::RegisterFlyingThroughTheField(registry);
  moves::RegisterCantKeepUp(registry);
  moves::RegisterCantTouchThis(registry);
  moves::RegisterBackOnMyFeet(registry);
  moves::RegisterPutOnAShow(registry);
  moves::RegisterOneHitOnePoint(registry);
  moves::RegisterHotshot(registry);
  moves::RegisterRelentless(registry);
  moves::RegisterResilient(registry);
  moves::RegisterUnstoppable(registry);
  moves::RegisterFocused(registry);
  moves::RegisterNetRusher(registry);
  moves::RegisterSniper(registry);
  moves::RegisterEdgeStriker(registry);
  moves::RegisterTheClutchPerformer(registry);
  moves::RegisterSteadyHand(registry);
  moves::RegisterAdaptable(registry);
  moves::RegisterTheTiger(registry);
  moves::RegisterUnderarmServe(registry);
  moves::RegisterTheGladiator(registry);
  moves::RegisterTheMagician(registry);
  moves::RegisterGoldenBoy(registry);
  moves::RegisterThePioneer(registry);
  moves::RegisterSmash360(registry);
  moves::RegisterTheBastion(registry);
  moves::RegisterTheRockstar(registry);
  moves::RegisterStats(registry);
}

}  // namespace match
