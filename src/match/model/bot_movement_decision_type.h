/*
 * Names the ways in which a bot can decide to move.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(BotMovementDecisionType, int32_t, AutoWalk, RandomWalk, FastWalk, AdvanceToNet)

}  // namespace match
