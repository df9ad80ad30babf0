/*
 * Names what a bot can decide to do when it receives a serve.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(BotReceiveServeDecisionType, int32_t, StandStill, Advance, StepBack, Random)

}  // namespace match
