#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;

// After a decision play pauses twice: for the review, longer when the ball landed close to a line, and for
// the intermission.

class OfficialReviewSystem : public ecs::IExecuteSystem {
 public:
  OfficialReviewSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _decided;
  const ecs::Group<GameEntity> _closeBalls;
};

class IntermissionSystem : public ecs::IExecuteSystem {
 public:
  IntermissionSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameStateEntity> _reviewed;
};

}  // namespace match
