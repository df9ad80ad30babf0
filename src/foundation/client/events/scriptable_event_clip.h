#pragma once

#include "engine/animation/timeline_asset.h"

namespace foundation {

// Returns a clip that raises the ScriptableEvent bound to its track, once each time it is played.
animation::TimelineClip ScriptableEventClip(double start, double duration = 1);

}  // namespace foundation
