#pragma once

#include "assets/procedural/court.h"
#include "engine/render/solids.h"

namespace assets {

// What tells a place without its name, flat like a stage set: one of many in a row, `span` metres apart. It stands at
// `place` and looks towards the court.
void AddLandmark(render::Solids& solids, Landmark landmark, core::Vector3 place, float span, int index);

}  // namespace assets
