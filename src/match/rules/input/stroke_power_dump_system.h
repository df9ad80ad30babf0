#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/rules/input/power_dump.h"

namespace match {

class Contexts;
class GameEntity;
struct GameplayConfig;
struct GameplayRemoteConfig;

// Slows down the returns of badly received balls. Serves keep their speed.
class StrokePowerDumpSystem : public ecs::IExecuteSystem {
 public:
  StrokePowerDumpSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                        std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<GameEntity> _balls, _strokers;
};

// Shows developers what each kind of power dump makes of the swipe.
class StrokePowerDumpDebugVisualSystem : public ecs::IExecuteSystem {
 public:
  StrokePowerDumpDebugVisualSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config,
                                   std::shared_ptr<const GameplayRemoteConfig> remoteConfig,
                                   std::shared_ptr<IPowerDumpDebugLabel> label);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const std::shared_ptr<IPowerDumpDebugLabel> _label;
  const ecs::Group<GameEntity> _balls, _receivers;
};

}  // namespace match
