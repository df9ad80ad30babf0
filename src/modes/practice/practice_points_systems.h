#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {
class Contexts;
class GameEntity;
}  // namespace match

namespace modes {

// Adds up what target hits are worth, in drills and against the clock.
class PracticePointsScoreSystem : public ecs::IExecuteSystem {
 public:
  explicit PracticePointsScoreSystem(match::Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<match::GameEntity> _hits, _scores, _visuals;
};

}  // namespace modes
