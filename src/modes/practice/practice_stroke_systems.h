#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameContext;
class GameEntity;
class InputEntity;
struct GameplayConfig;
}  // namespace match

// What drills know of the player's strokes.
namespace modes {

// How hard the last one was stays known until the ball is out of play.
class PracticeStrokeCreateSystem : public ecs::IExecuteSystem {
 public:
  PracticeStrokeCreateSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config);
  void Execute() override;

 private:
  match::GameContext& _game;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _swings, _strokes;
};

class PracticeStrokeCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeStrokeCleanupSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _idleBalls, _strokes;
};

// Notes each stroke for the reports, which add what it was worth.
class PracticeHitBallWatcherSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeHitBallWatcherSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  match::GameContext& _game;
  const ecs::Group<match::InputEntity> _inputs;
  const ecs::Group<match::GameEntity> _balls, _scores, _players;
};

}  // namespace modes
