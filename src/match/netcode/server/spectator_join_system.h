#pragma once

#include "engine/core/event.h"
#include "match/ecs/system.h"

namespace match {

class Contexts;
class IMatchRelay;

// Keeps an entity for each spectator, so that states are sent to them too. They come and go between the
// steps.
class SpectatorJoinSystem : public ecs::ISystem {
 public:
  SpectatorJoinSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay);

 private:
  void SpectatorJoined(int16_t id);
  void SpectatorLeft(int16_t id);

  Contexts& _contexts;
  const core::Connection _onJoin, _onLeft;
};

}  // namespace match
