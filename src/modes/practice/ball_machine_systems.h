#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
class Rules;
class TimeoutEntity;
struct GameplayConfig;
struct GameplayRemoteConfig;
}  // namespace match

// A ball machine throws the ball of a request once that expires, as its next command says. The first request
// is somebody else's; from then on each stroke, each ball that comes to the player and each that he misses
// brings the next one.
namespace modes {

match::TimeoutEntity& RequestBall(match::Contexts& contexts, int32_t ballId, int32_t ticks);
ecs::Group<match::TimeoutEntity> ExpiredBallRequests(match::Contexts& contexts);  // the machine throws now

// Ticks until the machine may throw again.
class BallMachineSchedule {
 public:
  explicit BallMachineSchedule(match::Contexts& contexts);
  int32_t CalculateFixedTimer(int32_t ticks) const;  // with the machine's own delay and its least interval

 private:
  const ecs::Group<match::GameEntity> _delays, _intervals;
  const ecs::Group<match::GameStateEntity> _clocks;
};

// The stroke itself brings the next ball.
class BallMachineStrokeFailCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineStrokeFailCancelSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::InputEntity> _strokes;
  const ecs::Group<match::TimeoutEntity> _requests;
};

// The next ball comes as the struck one lands.
class BallMachineRequestCreateSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineRequestCreateSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _machines, _collisions, _balls;
  const BallMachineSchedule _schedule;
};

class BallMachineAlignmentSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineAlignmentSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  core::Vector3 Aim(const match::GameEntity& machine, const match::GameEntity& command) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameEntity> _machines, _commands;
};

// Who was still to strike the old ball lets it go.
class BallMachinePlayerStrokeFailSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachinePlayerStrokeFailSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _machines, _players;
  const ecs::Group<match::TimeoutEntity> _expired;
};

class BallMachineSystem : public ecs::IExecuteSystem {
 public:
  BallMachineSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  bool IsStopped() const;
  void Launch(match::GameEntity& machine, match::GameEntity& command, int32_t ballId,
              const match::Rules& rules);
  core::Vector3 Velocity(match::GameEntity& machine, const match::GameEntity& command) const;
  void Release(match::GameEntity& ball);  // from what was last

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameStateEntity> _states, _clocks;
  const ecs::Group<match::TimeoutEntity> _expired;
  const ecs::Group<match::GameEntity> _machines, _switches, _commands, _intervals, _players;
};

class BallMachineCommandExpiringSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineCommandExpiringSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _spent;
};

// Should the player not strike, the next ball comes all the same.
class BallMachineStrokeFailRequestCreateSystem : public ecs::IExecuteSystem {
 public:
  BallMachineStrokeFailRequestCreateSystem(match::Contexts& contexts,
                                           std::shared_ptr<match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

  // Until the second bounce, longer or shorter by the factor, but never before the first one.
  int32_t GetTimeoutTicksDuration(const match::GameEntity& ball, float multiplier) const;

 private:
  void Schedule();

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<match::InputEntity> _receives;
  const ecs::Group<match::GameEntity> _planned, _unplanned;
  const ecs::Group<match::GameStateEntity> _popABarrel;
  const BallMachineSchedule _schedule;
};

class BallMachineRequestCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineRequestCleanUpSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  void RemoveOldestBallMachineAction();

  const ecs::Group<match::TimeoutEntity> _orders, _requests;
  const ecs::Group<match::GameEntity> _commands;
};

void RegisterBallMachineSystems(match::SystemRegistry& registry);

}  // namespace modes
