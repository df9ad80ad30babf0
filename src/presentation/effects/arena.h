#pragma once

#include "assets/procedural/court.h"
#include "match/simulation/config/court_sides.h"

namespace assets {
struct ArenaSceneCollection;
}

namespace presentation {

// A court with its stadium, its sun, and what moves there by itself. Matches take theirs from the ScenePool.
core::SceneObject& CreateArena(const assets::ArenaSceneCollection& arenaAssets, match::TerrainType terrain);
// What one plays on there.
assets::Surface SurfaceOf(const assets::ArenaSceneCollection& arenaAssets, match::TerrainType terrain);
// Whoever plays at the near end has the stands before him.
void TurnArena(core::SceneObject& arena, match::HalfCourtSide nearEnd);
// Its light, people and decoration and its empty scoreboard, as they are behind menus or when a match begins.
void ResetVisuals(core::SceneObject& arena, bool inMenu);

}  // namespace presentation
