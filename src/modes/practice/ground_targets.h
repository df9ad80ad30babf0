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

// The targets painted on the court, with the words that rise from a hit. They are destroyed with this object.
class GroundTargets {
 public:
  explicit GroundTargets(match::GameContext& game);
  ~GroundTargets();
  GroundTargets(const GroundTargets&) = delete;

  void Show(const GroundTargetFactory::Targets& targets);  // in addition to those that are there
  // Removes the targets. Their entities stay until the round ends, so that hits in this step still count.
  void FadeAway();

 private:
  match::GameContext& _game;
  std::vector<core::Ref<core::SceneObject>> _objects;
};

}  // namespace modes
