#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class TimeoutEntity;
}  // namespace match

// Free kick: a ball machine throws a number of balls, which the player shoots at a football goal. Each ball ends as a
// goal or not before the next one comes, and with each goal its defence grows.
namespace modes {

void RegisterFreeKickSystems(match::SystemRegistry& registry);

// Asks for the first ball, and stops the machine after the last one.
class FreeKickGameStateSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickGameStateSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _balls, _machines;
};

// The next ball waits until it is known what has become of this one.
class FreeKickPauseRequestsOnStrokeSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickPauseRequestsOnStrokeSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _collisions, _unresolved;
  const ecs::Group<match::TimeoutEntity> _requests;
};

class FreeKickBallStruckTagSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickBallStruckTagSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _balls;
  const ecs::Group<match::GameStateEntity> _clocks;
};

// Counts the machine's balls, and makes each a new one.
class FreeKickBallLaunchSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickBallLaunchSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _launches, _balls, _machines;
  const ecs::Group<match::GameStateEntity> _matches;
};

// Tells once that the match has ended.
class FreeKickGameFinishedSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickGameFinishedSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _matches;
  const ecs::Group<match::GameEntity> _huds;
  int32_t _steps = 0;  // since the last ball was resolved
};

// Tells how the match stands, whenever a ball has ended.
class FreeKickProgressTrackingSystem : public ecs::IExecuteSystem {
 public:
  explicit FreeKickProgressTrackingSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _matches;
};

}  // namespace modes
