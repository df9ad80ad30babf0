#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
class GameStateEntity;
class InputEntity;
class TimeoutEntity;
}  // namespace match

// What the player does while he collects points: in all, and since the targets changed last. The step's entity wants
// both statistics.
namespace modes {

class PracticeRoundStatsAccumulatorSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeRoundStatsAccumulatorSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  template <class Statistics>
  void Add(Statistics& statistics) const;

  match::Contexts& _contexts;
  const ecs::Group<match::GameStateEntity> _holders;
  const ecs::Group<match::GameEntity> _hits, _scores, _swings, _balls;
  const ecs::Group<match::TimeoutEntity> _expired, _stopwatches;
  const ecs::Group<match::InputEntity> _strokes;
};

// The next round begins with nothing. The last one's targets go with it.
class PracticeRoundChangeCleanUpSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticeRoundChangeCleanUpSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameStateEntity> _changes, _holders;
  const ecs::Group<match::GameEntity> _retired;
};

}  // namespace modes
