#pragma once

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "match/rules/fixed_timer_systems.h"
#include "match/simulation/match_world.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/presentation_systems.h"

namespace presentation::testing {

using Provide = std::function<void(core::Services&)>;

// A match that runs the presentation systems named by the test, with simple objects for them to show.
struct PresentationWorld : match::testing::MatchWorld {
  explicit PresentationWorld(std::initializer_list<const char*> systems, const Provide& provide = nullptr)
      : MatchWorld(systems, 7, [&](match::SystemRegistry& registry, core::Services& services) {
          RegisterPresentationSystems(registry);
          match::RegisterFixedTimerSystems(registry);
          if (provide) provide(services);
        }) {}

  // Player 1 is the local player.
  match::GameEntity& AddShownPlayer(int32_t id, core::Vector3 position) {
    match::GameEntity& player = AddPlayer(id, position);
    core::Transform& body = core::SceneObject::Create("Player").GetTransform();
    body.SetPosition(position);
    player.AddRootTransform(&body);
    player.isLocalPlayer(id == 1);
    player.isLocal(id == 1);
    player.isRemote(id != 1);
    return player;
  }

  // Adds an entity for an object that follows somebody.
  match::GameEntity& AddFollower(core::SceneObject& object) {
    match::GameEntity& entity = contexts.game.CreateEntity();
    entity.AddVisibility(&object, false);
    entity.AddRootTransform(&object.GetTransform());
    return entity;
  }

  const GameplayAssetsFactory assets;
};

}  // namespace presentation::testing
