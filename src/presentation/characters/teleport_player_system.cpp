#include "presentation/characters/teleport_player_system.h"

#include "engine/core/transform.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/teleport_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

TeleportPlayerSystem::TeleportPlayerSystem(match::Contexts& contexts)
    : _players(contexts.game.GetGroup(G::AllOf(G::TeleportVisual, G::RootTransform))) {}

void TeleportPlayerSystem::Execute() {
  for (GameEntity& player : _players) {
    player.rootTransform().Transform->SetPosition(player.teleportVisual().Position);
    player.RemoveTeleportVisual();
  }
}

}  // namespace presentation
