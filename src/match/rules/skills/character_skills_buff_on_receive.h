#pragma once

#include "match/simulation/players/buff_on_receive.h"

namespace match {

// The skills of a character, which act when they are due to receive the opponent's ball. The string's skills
// have acted by then.
class CharacterSkillsBuffOnReceive : public BuffOnReceive {
 public:
  using BuffOnReceive::BuffOnReceive;

 private:
  void Act(GameEntity& player, StrokeType against) const override;
  void GiveCatches(GameEntity& player) const;
  void GiveCounters(GameEntity& player, StrokeType against) const;
  static void GiveCriticalBonus(GameEntity& player);
  static void GiveSpin(GameEntity& player);
};

}  // namespace match
