#pragma once

#include "match/simulation/players/buff_on_receive.h"

namespace match {

// The skills of a player's string, which act when he is due to receive the opponent's ball.
class StringBuffOnReceive : public BuffOnReceive {
 public:
  using BuffOnReceive::BuffOnReceive;

 private:
  void Act(GameEntity& player, StrokeType against) const override;
  void GiveCatches(GameEntity& player) const;  // fix the score of the return
  void GiveCounters(GameEntity& player, StrokeType against) const;
  void GiveCriticalBonus(GameEntity& player) const;
};

}  // namespace match
