#pragma once

#include "engine/core/vector.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/rules/flow/inbounds_update_system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
struct BullseyeTargetAnimComponent;
struct GameplayConfig;

// Systems for the balls of a bullseye game, from the machine's shot to the score.

// Shoots the next ball as soon as the last one is out of play.
class BullseyeMachineShotSystem : public ecs::IExecuteSystem {
 public:
  BullseyeMachineShotSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void Shoot(GameEntity& machine, GameEntity& ball, const GameStateEntity& state) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _machines, _idleBalls;
  const ecs::Group<InputEntity> _receiveInputs;
};

// Tells, as the ball is struck, which ring of the moving target it will hit.
class BullseyeBallHitResultSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeBallHitResultSystem(Contexts& contexts);
  void Execute() override;

  // `time` is the match's clock in seconds.
  static core::Vector2 TargetPositionAtTime(float time, const BullseyeTargetAnimComponent& anim);

 private:
  void Judge(GameStateEntity& state, const GameEntity& ball, const GameEntity& target) const;

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _collisions, _balls, _targets;
};

// A ball that the player let pass is worth nothing.
class BullseyeNoStrokeHitResultSystem : public ecs::IExecuteSystem {
 public:
  explicit BullseyeNoStrokeHitResultSystem(Contexts& contexts);
  void Execute() override;

 private:
  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _states;
  const ecs::Group<GameEntity> _results, _targetViews;
  const ecs::Group<InputEntity> _noStrokes;
};

class BullseyeInboundsUpdateSystem final : public PracticeInboundsUpdateSystem {
 public:
  using PracticeInboundsUpdateSystem::PracticeInboundsUpdateSystem;
};

}  // namespace match
