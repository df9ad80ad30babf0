#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace presentation {

// Marks whose serve it is, until he tosses the ball.
class ServiceIndicatorVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit ServiceIndicatorVisualSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _servers, _indicators;
};

}  // namespace presentation
