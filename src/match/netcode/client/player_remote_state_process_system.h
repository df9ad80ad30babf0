#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class IGameplayAnalytics;
class ReceivePositionWaitTimer;
class RemoteStateEntity;

// Compares the oldest waiting state of each player with what the client predicted for the same tick, and
// takes it over unless they agree.
class PlayerRemoteStateProcessSystem : public ecs::IExecuteSystem {
 public:
  // Without a timer nothing is measured.
  PlayerRemoteStateProcessSystem(Contexts& contexts, std::shared_ptr<ReceivePositionWaitTimer> timer,
                                 std::shared_ptr<IGameplayAnalytics> analytics);
  void Execute() override;

 private:
  void ProcessRemoteState(GameEntity& player, const RemoteStateEntity& state) const;
  bool Reconcile(GameEntity& player, const RemoteStateEntity& state) const;  // whether it was taken over

  Contexts& _contexts;
  const std::shared_ptr<ReceivePositionWaitTimer> _receivePositionWaitTimer;
  const std::shared_ptr<IGameplayAnalytics> _analytics;
  const ecs::Group<GameEntity> _players;
};

}  // namespace match
