#pragma once

#include "match/ecs/group.h"

namespace match {

class Contexts;
class GameEntity;
class GameStateEntity;
struct ServerInputConfig;

// The latest tick that an honest client can have reached: clients keep to real time, even if the server is
// too slow for it.
class LatestTick {
 public:
  LatestTick(Contexts& contexts, const ServerInputConfig& config);
  int64_t Get() const;

 private:
  double Elapsed() const;  // seconds since the match's start

  const Contexts& _contexts;
  const ecs::Group<GameEntity> _start;
  const ecs::Group<GameStateEntity> _replay;
  const float _step;
  const int32_t _extraAllowedTicks;
};

}  // namespace match
