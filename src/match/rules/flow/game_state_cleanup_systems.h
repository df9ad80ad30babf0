#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameStateEntity;

// Orders to the flow live for one step, from the system that gives them to the next step's run of the flow.

class StartRallyCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit StartRallyCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _startRally;
};

class RetryServeCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit RetryServeCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _retryServe;
};

class ThrowMissedCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit ThrowMissedCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _throwMissed;
};

}  // namespace match
