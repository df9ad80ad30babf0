#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Rays shoot up where a ball flies into the net or over its tape.
class NetHitVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit NetHitVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _flying, _visuals;
};

// True if the shown ball has met the net within the match's last step.
bool HasJustMetNet(const match::GameEntity& ball);

}  // namespace presentation
