#pragma once

#include "assets/procedural/court.h"
#include "engine/render/solids.h"

namespace assets {

// Adds a landmark by which players recognise a place. It is flat like a stage set, stands at `place` and
// faces the court. It belongs to a row of them, `span` metres apart; `index` is its number in the row, so
// that neighbours can differ.
void AddLandmark(render::Solids& solids, Landmark landmark, core::Vector3 place, float span, int index);

}  // namespace assets
