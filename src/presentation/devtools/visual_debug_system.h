#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace devtools {

// Draws a box around everything in the match that has a position.
class VisualDebugSystem : public ecs::IExecuteSystem {
 public:
  static inline bool IsShown = false;

  explicit VisualDebugSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _positions;
};

}  // namespace devtools
