#pragma once

#include "engine/core/enumeration.h"

namespace match {

// The kinds of effect that a signature move has.
ENUM(SignatureMoveType, int32_t, None, StrongArm, FlyingThroughTheField, CantKeepUp, CantTouchThis,
     BackOnMyFeet, PutOnAShow, OneHitOnePoint, Hotshot, Relentless, Resilient, Unstoppable, Focused, Sniper,
     NetRusher, EdgeStriker, TheClutchPerformer, SteadyHand, Adaptable, TheTiger, UnderarmServe, TheGladiator,
     TheMagician, GoldenBoy, ThePioneer, Smash360, TheBastion, TheRockstar)

}  // namespace match
