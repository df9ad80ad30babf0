#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Marks where balls first touch the ground behind the net. The marks fade, and are used again.
class BallShadeSystem : public ecs::IExecuteSystem {
 public:
  explicit BallShadeSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void Mark(const match::GameEntity& ball, bool smokes);

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _balls, _available, _expired, _visible, _stroking;
};

}  // namespace presentation
