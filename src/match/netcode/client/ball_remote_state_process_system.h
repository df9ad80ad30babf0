#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class IGameplayAnalytics;
class RemoteStateEntity;

// Compares the server's oldest waiting ball with what the client predicted for the same tick, and takes it
// over unless they agree.
class BallRemoteStateProcessSystem : public ecs::IExecuteSystem {
 public:
  BallRemoteStateProcessSystem(Contexts& contexts, std::shared_ptr<IGameplayAnalytics> analytics);
  void Execute() override;

 private:
  void ProcessRemoteState(GameEntity& ball, const RemoteStateEntity& state) const;

  Contexts& _contexts;
  const std::shared_ptr<IGameplayAnalytics> _analytics;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<RemoteStateEntity> _states;
};

}  // namespace match
