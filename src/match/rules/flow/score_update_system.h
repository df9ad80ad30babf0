#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameStateEntity;

// Adds a decided point to the score when its review is over.
class ScoreUpdateSystem : public ecs::IExecuteSystem {
 public:
  explicit ScoreUpdateSystem(Contexts& contexts);
  void Execute() override;

  // Against an opponent who has the points to win already, a point first takes one of theirs.
  static void IncreasePlayerScore(int32_t& playerPoints, int32_t& opponentPoints, int32_t pointsToWinGame,
                                  int32_t pointsEarned);

 private:
  const ecs::Group<GameStateEntity> _points;
  const ecs::Group<GameStateEntity> _skipped;
};

}  // namespace match
