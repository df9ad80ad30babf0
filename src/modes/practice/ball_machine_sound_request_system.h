#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameContext;
class GameEntity;
}  // namespace match

namespace modes {

// Requests a sound when a ball machine throws.
class BallMachineSoundRequestSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineSoundRequestSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::GameContext& _game;
  const ecs::Group<match::GameEntity> _launches, _machines;
};

}  // namespace modes
