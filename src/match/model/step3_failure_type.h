#pragma once

#include "engine/core/enumeration.h"

namespace match {

// Why the last step of the simulation-match tutorial failed.
ENUM(Step3FailureType, int32_t, WrongSide, SideOut, Net, Out, Miss)

}  // namespace match
