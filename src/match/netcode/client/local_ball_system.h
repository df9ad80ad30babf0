#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class RemoteStateEntity;

// The ball is local while the local player owns it: that flight is the client's own prediction.
class LocalBallSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalBallSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<GameEntity> _localPlayers;
};

// Marks the same way what the server says about the ball.
class LocalRemoteBallSystem : public ecs::IExecuteSystem {
 public:
  explicit LocalRemoteBallSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<RemoteStateEntity> _balls;
  const ecs::Group<GameEntity> _localPlayers;
};

}  // namespace match
