#pragma once

#include "match/ecs/group.h"

namespace match {

class Contexts;
class GameEntity;
struct ServerInputConfig;

// The latest tick that an honest client can have reached by the server's clock.
class LatestTick {
 public:
  LatestTick(Contexts& contexts, const ServerInputConfig& config);
  int64_t Get() const;

 private:
  const Contexts& _contexts;
  const ecs::Group<GameEntity> _start;
  const float _step;
  const int32_t _extraAllowedTicks;
};

}  // namespace match
