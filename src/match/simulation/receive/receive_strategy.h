#pragma once

#include "match/simulation/receive/entity_copy_handler.h"
#include "match/simulation/receive/max_reach_wrapper.h"
#include "match/simulation/receive/receive_candidates.h"
#include "match/simulation/receive/receive_strategy_wrapper.h"

namespace match {

class GameStateEntity;
class ITrajectoryMath;
class Rules;

// Decides where the receiver of a new flight runs, and when and how they will meet the ball. It rates the
// places along the flight, and simulates ahead in the match's private world: to see from where the player can
// start and, if they are late everywhere, whether they meet the ball on the way. Ticks are those of time
// scale 1.
class ReceiveStrategy {
 public:
  ReceiveStrategy(std::shared_ptr<const ITrajectoryMath> trajectoryMath,
                  std::shared_ptr<const IMaxReachWrapper> maxReachWrapper, float unscaledFixedDeltaTime,
                  ReceiveStrategyWrapper simulation, std::shared_ptr<const EntityCopyHandler> entityCopy);

  FreezeData GetFreezeDataWithoutLet(const GameEntity& player, const GameEntity& ball,
                                     const core::Rect& walkArea, const Rules& rules);
  // Until the ball touches the net, the player runs as if there were none.
  LetFreezeData GetFreezeDataWithLet(const GameEntity& player, const GameEntity& ball,
                                     const core::Rect& walkArea, const Rules& rules);
  // The player takes one step towards the ball.
  static FreezeData GetFreezeDataWhenDoesNotCrossNet(const GameEntity& player, const GameEntity& ball);

  // The candidates of the last search. All matches of a thread share this memory, so that it stays cached.
  static ReceiveCandidates& Candidates();

 private:
  // One flight and who receives it.
  struct Reception {
    const GameEntity& player;
    const GameEntity& ball;
    const FlightStateComponent& flight;  // the ball's own, or a copy without the net
    const core::Rect& walkArea;
    const Rules& rules;
  };

  FreezeData GetFreezeData(const Reception& reception);
  FreezeData GetFreezeData(const Reception& reception, float unableToMove, core::Vector3 preview);
  FreezeData GetFreezeByReceivePosition(const Reception& reception, int32_t ticks, core::Vector3 preview);
  PlayerStartReceiveState GetPlayerReceiveStartState(const Reception& reception, int32_t ticks,
                                                     core::Vector3 preview);
  FreezeData GetFreezeOnClosestReceivePosition(const Reception& reception, core::Vector3 attempt);

  core::Vector3 GetHighestTimeSurplusPosition(const PlayerStartReceiveState& start, float ballPower) const;
  float GetStrokingTimeLeft(const GameEntity& player) const;
  float GetTimeUnableToMoveToReceive(const GameEntity& player) const;
  int32_t ToTicks(float seconds) const;

  GameEntity& CopyPlayer(const GameEntity& player, core::Vector3 destination);

  const std::shared_ptr<const ITrajectoryMath> _trajectoryMath;
  const std::shared_ptr<const IMaxReachWrapper> _maxReachWrapper;
  const float _fixedStep;
  const ReceiveStrategyWrapper _simulation;
  const std::shared_ptr<const EntityCopyHandler> _entityCopy;
};

}  // namespace match
