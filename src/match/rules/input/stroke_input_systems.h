#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class IStrokeAnalytics;
struct GameplayRemoteConfig;

// The time for a stroke: from the planned contact on, with some ticks more for the player to swipe late.

// Takes the swipe as it is when that time is about to end.
class StrokeInputTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  StrokeInputTimeoutCreateSystem(Contexts& contexts,
                                 std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  const Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<GameEntity> _aiming;
};

// Sends the saved stroke when its tick has come, unless it is too late.
class StrokeInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  // Without analytics nothing is reported.
  StrokeInputCreatorSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
                           std::shared_ptr<IStrokeAnalytics> analytics);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const std::shared_ptr<IStrokeAnalytics> _analytics;
  const ecs::Group<GameEntity> _savedStrokes;
};

// Says so when the local player lets the ball pass.
class NoStrokeInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  NoStrokeInputCreatorSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
                             std::shared_ptr<IStrokeAnalytics> analytics);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const std::shared_ptr<IStrokeAnalytics> _analytics;
  const ecs::Group<GameEntity> _receivers, _balls;
};

}  // namespace match
