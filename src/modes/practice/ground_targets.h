#pragma once

#include "engine/core/ref.h"
#include "modes/practice/ground_target_factory.h"

namespace core {
class SceneObject;
}
namespace match {
class GameContext;
}

namespace modes {

// What the player aims at, painted on the court, with the words that rise from a hit. All of it goes with this.
class GroundTargets {
 public:
  explicit GroundTargets(match::GameContext& game);
  ~GroundTargets();
  GroundTargets(const GroundTargets&) = delete;

  void Show(const GroundTargetFactory::Targets& targets);  // besides those that are there
  void FadeAway();  // who was hit in this step keeps its event; round statistics end the entities

 private:
  match::GameContext& _game;
  std::vector<core::Ref<core::SceneObject>> _objects;
};

}  // namespace modes
