#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class InputEntity;
class TimeoutEntity;
struct GameplayRemoteConfig;

// How long the receiving team has to say where it will meet the ball. When it doesn't, that is decided for
// it.

class ReceivePositionTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  ReceivePositionTimeoutCreateSystem(Contexts& contexts,
                                     std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<TimeoutEntity> _strokes;
};

class ReceivePositionTimeoutCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit ReceivePositionTimeoutCancelSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<InputEntity> _receives;
  const ecs::Group<TimeoutEntity> _timeouts;
};

}  // namespace match
