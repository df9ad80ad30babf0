#pragma once

#include "engine/animation/timeline_asset.h"

namespace foundation {

// Raises the ScriptableEvent that its track is bound to, once each time it is played.
animation::TimelineClip ScriptableEventClip(double start, double duration = 1);

}  // namespace foundation
