#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/systems/system_registry.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;

// Systems for a giant, who shrinks each time a shot of the opponent hits the current target. Client and
// server each count the hits, because both know the ball's flight. No-op in matches without a giant.

// The radius of a target of scale 1, in metres.
inline constexpr float kGiantTargetRadius = 1.2f;

// Returns the centre of one of the giant's targets, on the giant's half.
core::Vector2 TargetCenterOf(const GameEntity& giant, int32_t index);

class BossModeGiantTargetSystem final : public ecs::IExecuteSystem {
 public:
  explicit BossModeGiantTargetSystem(Contexts& contexts);
  void Execute() override;

 private:
  bool HasJustBounced(const GameEntity& ball);

  const ecs::Group<GameEntity> _balls, _giants;
  std::map<int32_t, float> _lastTimes;  // each ball's ParametricTime in the last step
};

// Servers move the ball on only when somebody strikes it. So the bounce of a ball that the giant didn't reach
// is counted when the point is decided.
class BossModeGiantWinnerSystem final : public ecs::IExecuteSystem {
 public:
  explicit BossModeGiantWinnerSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _balls, _giants;
  const ecs::Group<GameStateEntity> _points;
};

// The smaller the giant, the closer their stats are to FinalStats.
class BossModeGiantDebuffSystem final : public ecs::IExecuteSystem {
 public:
  explicit BossModeGiantDebuffSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _giants;
  float _stamina = -1;  // the giant's original stamina
};

// Holds back the first serve until the giant has grown. Meanwhile the giant stands still.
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
