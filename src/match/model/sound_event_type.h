/*
 * Declares the kinds of sound event as a 32-bit enumeration; there is no None, and Stroke comes
 * first.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(SoundEventType, int32_t, Stroke, StrokeCollision, Footstep, BallHit, NetHit, NetStripeHit, DialogEvent,
     StrokeCounterRTCP, StrokeCounterOneShotRTCP, PlayerVO, UmpireScoreOneShotVO, UmpireScoreVO,
     CrowdReaction, BullsEyeScore, BallMachineLaunch, PracticeTargetHit)

}  // namespace match
