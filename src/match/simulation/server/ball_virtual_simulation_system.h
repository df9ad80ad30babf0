#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/server/virtual_simulation.h"

namespace match {

class InputEntity;

// Corrects clients whose ball is not the server's: those whose input would have changed it and was refused,
// and those who ask. They get the ball as it will be at their own tick.
class BallVirtualSimulationSystem : public ecs::IExecuteSystem {
 public:
  BallVirtualSimulationSystem(Contexts& contexts, VirtualSimulation simulation);
  void Execute() override;

 private:
  void AnswerRefusal(const InputEntity& input, const GameEntity& player, const GameEntity& ball);
  void Send(int32_t simulationTicks, int32_t playerId, const GameEntity& ball);

  Contexts& _contexts;
  const VirtualSimulation _simulation;
  const ecs::Group<InputEntity> _refused, _requests;
  const ecs::Group<GameEntity> _globalClock, _balls;
};

}  // namespace match
