#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/netcode/messages/input_message_type.h"

namespace ecs {
class Feature;
}

namespace match {

class Contexts;
class GameEntity;
class IInputStateRecorder;
class InputEntity;
class TimeoutEntity;

// On the server every player has his own time: he stands still until an approved input comes, and is then
// simulated alone up to its tick. The ball moves with strokes and throws.
class ServerSimulationSystem : public ecs::IExecuteSystem {
 public:
  // `inputStateRecorder` may be null.
  ServerSimulationSystem(Contexts& contexts, std::shared_ptr<ecs::Feature> systems,
                         std::shared_ptr<IInputStateRecorder> inputStateRecorder);
  void Execute() override;

  void RunSimulation(int32_t inputSimulationTick, GameEntity& entity);

 private:
  void Replay(InputMessageType type, int32_t tick, int32_t ownerId);
  void SetBallClockable(bool clockable);

  Contexts& _contexts;
  const std::shared_ptr<ecs::Feature> _systems;
  const std::shared_ptr<IInputStateRecorder> _inputStateRecorder;
  const std::vector<ecs::Group<InputEntity>> _inputs;  // approved, by InputMessageType
  const ecs::Group<InputEntity> _identities;
  const ecs::Group<TimeoutEntity> _dueStrokes;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace match
