#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/stroke_type.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// The skills of a player's string, which act when he is due to receive the opponent's ball.
class StringBuffOnReceive : public ecs::IExecuteSystem {
 public:
  StringBuffOnReceive(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void GiveCatches(GameEntity& player) const;  // fix the score of the return
  void GiveCounters(GameEntity& player, StrokeType against) const;
  void GiveCriticalBonus(GameEntity& player) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace match
