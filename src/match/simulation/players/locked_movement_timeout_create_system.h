#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayRemoteConfig;

// Bounds how long a receiver's movement is locked, for modes where he may let the ball pass: until it is too
// late to strike.
class LockedMovementTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  LockedMovementTimeoutCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> config);
  void Execute() override;

 private:
  void Unlock(int32_t playerId, int32_t ticks) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _config;
  const ecs::Group<GameEntity> _strokable;
  const ecs::Group<GameEntity> _unstrokable;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace match
