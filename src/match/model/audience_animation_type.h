#pragma once

#include "engine/core/enumeration.h"

namespace match {

// The value is the index of the clip in the crowd's animation sheet.
ENUM(AudienceAnimationType, int32_t, Idle, Idle2, ClappingSit, ClappingStand, Leaning, Watching, Walking,
     WalkingPhone)

}  // namespace match
