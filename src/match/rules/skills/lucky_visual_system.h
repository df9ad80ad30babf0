#pragma once

#include "match/ecs/group.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class GameEntity;

// Says whose luck shows: while the ball that it saved flies. A short grace period hides strokes that the
// server may still correct.
class LuckyVisualSystem : public ecs::IExecuteSystem {
 public:
  explicit LuckyVisualSystem(Contexts& contexts);
  void Execute() override;

 private:
  const ecs::Group<GameEntity> _players, _balls;
};

}  // namespace match
