/*
 * Declares a 32-bit enumeration of two trigger kinds plus None.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(SmSfxTriggerType, int32_t, None, Start, Stack)

}  // namespace match
