/*
 * Names the camera's modes: disabled, or set for the serve or the rally.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(CameraMode, int32_t, DisabledCamera, ServingCamera, RallyCamera)

}  // namespace match
