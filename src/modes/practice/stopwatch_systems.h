#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class TimeoutEntity;
}  // namespace match

// How long a drill has lasted, in whole seconds of match time.
namespace modes {

class StopwatchInitializerSystem : public ecs::IExecuteSystem {
 public:
  explicit StopwatchInitializerSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::TimeoutEntity> _stopwatches;
  const ecs::Group<match::GameEntity> _clocks;
};

class StopwatchUpdaterSystem : public ecs::IExecuteSystem {
 public:
  explicit StopwatchUpdaterSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::TimeoutEntity> _stopwatches;
  const ecs::Group<match::GameEntity> _clocks;
};

}  // namespace modes
