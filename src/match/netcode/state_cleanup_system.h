#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class RemoteStateEntity;

// Ends the states that a client has applied and those that a server has sent.
class StateCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit StateCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<RemoteStateEntity> _done;
};

}  // namespace match
