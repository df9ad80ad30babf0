/*
 * Outlines the entities of the position group with black boxes, adding the lines again at each
 * Execute. The group is fetched once, in the constructor, and the static switch is read every
 * time.
 */
#include "presentation/devtools/visual_debug_system.h"

#include "engine/core/ray.h"
#include "engine/render/effects.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace devtools {

VisualDebugSystem::VisualDebugSystem(match::Contexts& contexts)
    : _positions(contexts.game.GetGroup(match::GameMatcher::Position)) {}

void VisualDebugSystem::Execute() {
  constexpr core::Vector3 extents{0.5f, 1, 0.5f};
  if (!IsShown) return;
  for (const match::GameEntity& entity : _positions)
    render::DebugLines::Add(core::Bounds{entity.position().Position, extents}, core::Color::Black);
}

}  // namespace devtools

namespace presentation {

// The system is added even while the switch is off, so the boxes can be turned on during a match.
void RegisterVisualDebugSystem(match::SystemRegistry& registry) {
  match::AddSystem<devtools::VisualDebugSystem>(registry);
}

}  // namespace presentation
