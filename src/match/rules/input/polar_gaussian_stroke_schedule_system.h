#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/simulation/strokes/polar_gaussian_error_stroke_intersection_strategy.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct GameplayConfig;

// Strokes miss their aim by an error that the match's seed and the player's stroke seed decide, the same on
// client and server.
class PolarGaussianStrokeScheduleSystem : public ecs::IExecuteSystem {
 public:
  PolarGaussianStrokeScheduleSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config);
  void Execute() override;

 private:
  PolarRandomizedAim GetRandomizedAim(const GameEntity& stroker, const GameEntity& ball);

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const PolarGaussianErrorStrokeStrategy _strategy;
  PolarGaussianErrorStrokeIntersectionStrategy _intersectionStrategy;
  const ecs::Group<GameEntity> _balls, _strokers;
  const ecs::Group<GameStateEntity> _courts;
};

}  // namespace match
