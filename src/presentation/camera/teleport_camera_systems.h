/*
 * Declares the two halves of the camera cut before a serve: one system writes the request as an
 * entity, the other reacts to that entity and passes its values to the cameras.
 */
#pragma once

#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"
#include "match/model/game_entity.h"

namespace match {
class Contexts;
class GameStateEntity;
}  // namespace match

namespace presentation {

// Asks for the camera to cut to where the next point is served.
class ServeTeleportCameraSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeTeleportCameraSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _serves;
  const ecs::Group<match::GameEntity> _anchors, _requests;
};

class TeleportCameraSystem : public ecs::ReactiveSystem<match::GameEntity> {
 public:
  explicit TeleportCameraSystem(match::Contexts& contexts);

 private:
  // Passes over an entity that has lost the component again since it was collected.
  bool Filter(match::GameEntity& request) override { return request.hasTeleportCamera(); }
  void ExecuteOn(const std::vector<match::GameEntity*>& requests) override;

  const ecs::Group<match::GameEntity> _cameras;
};

}  // namespace presentation
