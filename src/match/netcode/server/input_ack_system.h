#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;

// Asks for the states that tell clients what became of the approved inputs. In each step a recipient gets one
// state of a player or ball at most.
class InputAckSystem : public ecs::IExecuteSystem {
 public:
  explicit InputAckSystem(Contexts& contexts);
  void Execute() override;

 private:
  void AcknowledgeReceivedBalls(const ecs::Group<InputEntity>& approved);
  void Stamp(int32_t playerId);

  void BroadcastPlayerStateChange(int32_t playerId, bool wipeout);
  void BroadcastBallStateChange();
  void BroadcastBoosterStateChange();
  void SendBallStateChangeToOwner();
  void SchedulePlayerStateChange(int32_t playerId, int32_t recipientId, bool wipeout);
  void ScheduleBallStateChange(const GameEntity& ball, int32_t recipientId);
  void ScheduleBoosterStateChange(const GameEntity& holder, int32_t recipientId);
  template <class Action>
  void ForEachRecipient(const Action& action) const;

  Contexts& _contexts;
  const std::vector<ecs::Group<InputEntity>> _inputs;  // approved, by InputMessageType
  const ecs::Group<InputEntity> _identities, _resyncs;
  const ecs::Group<GameEntity> _players, _spectators, _balls, _boosters;
};

}  // namespace match
