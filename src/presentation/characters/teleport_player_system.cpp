/*
 * Carries out requests to move a player's character at once: the position in his TeleportVisual is
 * written to his root transform, and the request is taken away again. RegisterTeleportPlayerSystem
 * adds the system to the registry.
 */
#include "engine/core/transform.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/root_transform_component.h"
#include "match/model/components/teleport_visual_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// Moves a player's character at once to where a TeleportVisual on the player wants it.
class TeleportPlayerSystem : public ecs::IExecuteSystem {
 public:
  // A player needs both components to be in the group, so a request waits while he has no
  // RootTransform.
  explicit TeleportPlayerSystem(match::Contexts& contexts)
      : _players(contexts.game.GetGroup(G::AllOf(G::TeleportVisual, G::RootTransform))) {}

  void Execute() override {
    for (GameEntity& player : _players) {
      player.rootTransform().Transform->SetPosition(player.teleportVisual().Position);
      // Makes the request count once. Left in place, it would pull the character back to that spot
      // on each run.
      player.RemoveTeleportVisual();
    }
  }

 private:
  const ecs::Group<match::GameEntity> _players;
};

}  // namespace

void RegisterTeleportPlayerSystem(match::SystemRegistry& registry) {
  match::AddSystem<TeleportPlayerSystem>(registry);
}

}  // namespace presentation
