#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameStateEntity;
class TimeoutEntity;

// Counts each player's winners by kind of stroke, for the match's statistics.
class WinnerCounterSystem : public ecs::IExecuteSystem {
 public:
  explicit WinnerCounterSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<TimeoutEntity> _flights;
};

}  // namespace match
