#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Players who have struck may take it easy until the opponent does.
class TimeToOpponentStrikeSystem : public ecs::IExecuteSystem {
 public:
  explicit TimeToOpponentStrikeSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
