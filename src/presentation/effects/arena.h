#pragma once

#include "assets/procedural/court.h"
#include "match/simulation/config/court_sides.h"

namespace assets {
struct ArenaSceneCollection;
}

namespace presentation {

// Creates a court with its stadium, its sun, and what moves there by itself. Matches take theirs from the
// ScenePool.
core::SceneObject& CreateArena(const assets::ArenaSceneCollection& arenaAssets, match::TerrainType terrain);
// Returns the surface of the arena's court.
assets::Surface SurfaceOf(const assets::ArenaSceneCollection& arenaAssets, match::TerrainType terrain);
// Turns the arena so that the player at `nearEnd` sees the stands.
void TurnArena(core::SceneObject& arena, match::HalfCourtSide nearEnd);
// Resets light, people, decoration and scoreboard to how they are behind menus, or when a match begins.
void ResetVisuals(core::SceneObject& arena, bool inMenu);

}  // namespace presentation
