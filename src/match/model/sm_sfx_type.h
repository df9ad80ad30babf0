/*
 * Declares a 32-bit enumeration of three effect kinds plus None.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(SmSfxType, int32_t, None, Power, Agility, Precision)

}  // namespace match
