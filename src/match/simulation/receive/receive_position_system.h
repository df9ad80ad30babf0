#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/receive/receive_strategy.h"

namespace match {

class InputEntity;
struct GameplayConfig;

// Sends a player who has to receive a new flight to his place, and plans the stroke if he can reach the ball.
class ReceivePositionSystem : public ecs::IExecuteSystem {
 public:
  ReceivePositionSystem(Contexts& contexts, const GameplayConfig& config,
                        const ReceiveStrategyWrapper& simulation,
                        std::shared_ptr<const EntityCopyHandler> entityCopy);
  void Execute() override;

  // From ticks of time scale 1 to the match's; −1 stays.
  static int32_t SanitizeTicks(float timeScaleFactor, int32_t ticks);

 private:
  void Receive(GameEntity& ball, GameEntity& player, const core::Rect& walkArea, const Rules& rules);
  void PlanStroke(const FreezeData& freeze, GameEntity& ball, GameEntity& player) const;

  Contexts& _contexts;
  const ecs::Group<InputEntity> _inputs;
  const ecs::Group<GameEntity> _players, _balls;
  const ecs::Group<GameStateEntity> _rules;
  ReceiveStrategy _receiveStrategy;
};

}  // namespace match
