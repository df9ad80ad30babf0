/*
 * Declares a 32-bit enumeration in which None comes last, not first.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(SpinType, int32_t, Topspin, Backspin, None)

}  // namespace match
