#pragma once

#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"

namespace match {

class GameEntity;
class INetworkWriter;

// Runs a copy of a player or ball ahead in a private world and writes the snapshot of what becomes of it.
class VirtualSimulation {
 public:
  VirtualSimulation(ReceiveStrategyWrapper world, std::shared_ptr<const EntityCopyHandler> entityCopy)
      : _world(std::move(world)), _entityCopy(std::move(entityCopy)) {}

  // With 0 ticks or fewer, writes the entity as it is.
  void Write(const GameEntity& entity, int32_t simulationTicks, float timeScaleFactor,
             INetworkWriter& writer) const;

 private:
  const ReceiveStrategyWrapper _world;
  const std::shared_ptr<const EntityCopyHandler> _entityCopy;
};

}  // namespace match
