#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class NewRudaraBallTrajectory;

// Moves balls along their flights: powerful ones cover the same distance in less time.
class BallParametricMovementSystem : public ecs::IExecuteSystem {
 public:
  explicit BallParametricMovementSystem(Contexts& contexts);
  void Execute() override;

  // Advances a ball's time and power by one step; also used to look ahead. A ball that the net has stopped
  // drops at its natural pace.
  static void Advance(const NewRudaraBallTrajectory& trajectory, float scaledFixedStep, float& parametricTime,
                      float& ballPower);

 private:
  const Contexts& _contexts;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace match
