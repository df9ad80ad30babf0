#pragma once

#include "match/simulation/config/court_sides.h"

namespace core {
class SceneObject;
}

namespace presentation {

// The court of a tour with its stadium and its sun. Whoever plays at the near end has the stands before him.
core::SceneObject& CreateArena(std::string_view tourId, match::TerrainType terrain,
                               match::HalfCourtSide nearEnd);
void TurnArena(core::SceneObject& arena, match::HalfCourtSide nearEnd);
// How much brighter than elsewhere the areas of signature moves must be to stand out on this court, in stops.
float SignatureMoveIndicatorTintIntensity(std::string_view tourId);
// Its light, people and decoration and its empty scoreboard, as they are behind menus or when a match begins.
void ResetVisuals(core::SceneObject& arena, bool inMenu);

}  // namespace presentation
