#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class HistoryEntity;
class RemoteStateEntity;

// Forgets what the server has confirmed in this step. An entity about to be simulated again loses all its
// snapshots, but keeps the inputs that are still ahead of it.
class ClientHistoryCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit ClientHistoryCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  void ForgetInputs(const RemoteStateEntity& playerState);

  Contexts& _contexts;
  const ecs::Group<RemoteStateEntity> _processedPlayers, _processedBalls;
};

}  // namespace match
