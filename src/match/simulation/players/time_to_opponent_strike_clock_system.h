#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Counts down to the opponent's stroke. A player whose movement is locked stops waiting at once.
class TimeToOpponentStrikeClockSystem : public ecs::IExecuteSystem {
 public:
  explicit TimeToOpponentStrikeClockSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _waiting;
  const ecs::Group<GameEntity> _locked;
};

}  // namespace match
