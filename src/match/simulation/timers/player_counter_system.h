#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Reports, once, if a match has more than two players.
class PlayerCounterSystem : public ecs::IExecuteSystem {
 public:
  using Report = std::function<void(int32_t playersCount)>;

  PlayerCounterSystem(Contexts& contexts, Report reportMoreThanTwoPlayers);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players;
  const Report _report;
  bool _anomalyReported = false;
};

}  // namespace match
