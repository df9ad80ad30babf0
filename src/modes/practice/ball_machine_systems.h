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

// Balls are requested in advance: when a request expires, the machine throws the requested ball, as its next
// command says. Other code makes the first request. From then on, each stroke requests the next ball, and so
// does each ball that comes to the player, in case they miss it.
namespace modes {

match::TimeoutEntity& RequestBall(match::Contexts& contexts, int32_t ballId, int32_t ticks);
ecs::Group<match::TimeoutEntity> ExpiredBallRequests(match::Contexts& contexts);  // the machine throws now

// Ticks until the machine may throw again.
class BallMachineSchedule {
 public:
  explicit BallMachineSchedule(match::Contexts& contexts);
  int32_t CalculateFixedTimer(int32_t ticks) const;  // adds the machine's delay, and keeps its least interval

 private:
  const ecs::Group<match::GameEntity> _delays, _intervals;
  const ecs::Group<match::GameStateEntity> _clocks;
};

// When the player strikes, cancels the request that was made in case they don't. The stroke itself requests
// the next ball.
class BallMachineStrokeFailCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit BallMachineStrokeFailCancelSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::InputEntity> _strokes;
  const ecs::Group<match::TimeoutEntity> _requests;
};

// Requests the next ball for when the struck one lands.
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

// When the next ball is thrown, players who haven't struck the last one give up on it.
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
  void Release(match::GameEntity& ball);  // clears what its last flight left behind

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

// Requests the next ball in case the player doesn't strike.
class BallMachineStrokeFailRequestCreateSystem : public ecs::IExecuteSystem {
 public:
  BallMachineStrokeFailRequestCreateSystem(match::Contexts& contexts,
                                           std::shared_ptr<match::GameplayRemoteConfig> remoteConfig);
  void Execute() override;

  // Returns the ticks until the second bounce times `multiplier`, but never fewer than until the first
  // bounce.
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
