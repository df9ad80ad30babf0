#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class InputEntity;
struct GameplayConfig;

// A saved stroke ends with a new aim, and when it is no longer the player's turn.
class SavedStrokeInputCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit SavedStrokeInputCleanupSystem(Contexts& contexts);
  void Execute() override;

 private:
  void DestroySavedStrokeInputs(int32_t playerId) const;

  Contexts& _contexts;
  const ecs::Group<GameEntity> _aiming, _idle;
};

// Keeps the finished stroke until its tick comes. A swipe out of turn swings at nothing.
class CreateSavedStrokeInputSystem : public ecs::IExecuteSystem {
 public:
  CreateSavedStrokeInputSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  void AddFakeStrokeAnimation(float normalizedSpeed) const;
  void Save(const GameEntity& stroker, const GameEntity& ball) const;

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _strokers, _balls, _fakeable, _swipes, _outOfTime;
  const ecs::Group<InputEntity> _touchEnded;
};

}  // namespace match
