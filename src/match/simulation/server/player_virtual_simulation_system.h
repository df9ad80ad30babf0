#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/server/virtual_simulation.h"

namespace match {

class InputEntity;

// Sends a client who asks for it the state of every player, run ahead from the player's last input to the
// server's present.
class PlayerVirtualSimulationSystem : public ecs::IExecuteSystem {
 public:
  PlayerVirtualSimulationSystem(Contexts& contexts, VirtualSimulation simulation);
  void Execute() override;

 private:
  Contexts& _contexts;
  const VirtualSimulation _simulation;
  const ecs::Group<InputEntity> _requests;
  const ecs::Group<GameEntity> _globalClock, _players;
};

}  // namespace match
