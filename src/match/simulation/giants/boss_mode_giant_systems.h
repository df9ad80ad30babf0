#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// A giant in a match: his opponent's shots shrink him where they hit targets, one after the other. Client and server
// count for themselves, as each knows the ball's flight. Without a giant none of this does anything.

// Where the giant's next target lies, on his half.
core::Vector2 TargetCenterOf(const GameEntity& giant, int32_t index);

class BossModeGiantTargetSystem final : public ecs::IExecuteSystem {
 public:
  explicit BossModeGiantTargetSystem(Contexts& contexts);
  void Execute() override;

 private:
  bool HasJustBounced(const GameEntity& ball);

  const ecs::Group<GameEntity> _balls, _giants;
  std::map<int32_t, float> _lastTimes;  // parametric, by ball
};

// A server moves the ball on only when somebody strikes it. The bounce of one that the giant doesn't reach counts with
// its point.
class BossModeGiantWinnerSystem final : public ecs::IExecuteSystem {
 public:
  explicit BossModeGiantWinnerSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _balls, _giants;
  const ecs::Group<GameStateEntity> _points;
};

// The smaller he is, the nearer his stats are to the last ones.
class BossModeGiantDebuffSystem final : public ecs::IExecuteSystem {
 public:
  explicit BossModeGiantDebuffSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _giants;
  float _stamina = -1;  // his own
};

// Nobody serves before the giant has grown, and he stands still for it.
class BossModeServeHoldSystem final : public ecs::IExecuteSystem {
 public:
  static constexpr float IntroSeconds = 5.18f;

  explicit BossModeServeHoldSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _giants;
  const ecs::Group<GameStateEntity> _held;
  std::map<const GameEntity*, core::Vector3> _places;
  int32_t _ticks = 0;
};

void RegisterGiantSystems(SystemRegistry& registry);

}  // namespace match
