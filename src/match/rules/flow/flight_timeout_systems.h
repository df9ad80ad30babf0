#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
class TimeoutEntity;
struct GameplayRemoteConfig;

// The server waits for nobody for ever: each flight has a timer of its own, with copies of the ball's state.
//
// At first it ends when the ball leaves the game. Once the receiver's contact is planned it is Strokable and
// ends when the stroke can't come any more; the stroke destroys it, and the next flight gets a new one.
// Without a stroke a Decisive one runs until the ball is out of the game, and its end decides the point.

// For the toss: until the server's stroke is overdue.
class ThrowFlightTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  ThrowFlightTimeoutCreateSystem(Contexts& contexts,
                                 std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<InputEntity> _throws;
  const ecs::Group<GameEntity> _balls;
};

// For the flight that a stroke begins.
class StrokeFlightTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeFlightTimeoutCreateSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _strokes;
  const ecs::Group<TimeoutEntity> _receivePositionTimeouts;
  const ecs::Group<GameEntity> _balls;
};

// Aims the timer at the receiver's planned contact.
class FlightTimeoutUpdateSystem : public ecs::IExecuteSystem {
 public:
  FlightTimeoutUpdateSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig);
  void Execute() override;

 private:
  void Update(TimeoutEntity& timeout, const GameEntity& ball) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<InputEntity> _receives;
  const ecs::Group<TimeoutEntity> _timeouts;
};

// A player who says that no stroke will come isn't waited for.
class FlightTimeoutUpdateOnStrokeMissSystem : public ecs::IExecuteSystem {
 public:
  explicit FlightTimeoutUpdateOnStrokeMissSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<InputEntity> _noStrokes;
  const ecs::Group<TimeoutEntity> _timeouts;
};

class StrokeFlightTimeoutCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeFlightTimeoutCancelSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<InputEntity> _strokes;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<TimeoutEntity> _timeouts;
};

// A new serve ends all flights, and whatever else is due from strokes before it. At once: a flight that ends
// in the same step would decide the new rally.
class FlightTimeoutResetSystem : public ecs::IExecuteSystem {
 public:
  explicit FlightTimeoutResetSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameStateEntity> _service;
  const ecs::Group<TimeoutEntity> _timeouts;
};

// No stroke came: what is left of the flight decides.
class StrokeTimeoutSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeTimeoutSystem(Contexts& contexts);
  void Execute() override;

 private:
  int32_t GetFlightTimeoutDuration(const TimeoutEntity& timeout) const;

  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _timeouts;
};

}  // namespace match
