#pragma once

#include "engine/core/enumeration.h"

namespace foundation {

// What the player's wish to try again does after a lost connection. Games that can't go on without a new session
// choose to restart as long as they are played.
ENUM(ReconnectionStrategy, int32_t, Reconnect, RestartGame)

struct ReconnectionStrategySelector {
  static void SelectStrategy(ReconnectionStrategy strategy) { _selected = strategy; }
  static ReconnectionStrategy GetSelectedStrategy() { return _selected; }

 private:
  static inline ReconnectionStrategy _selected = ReconnectionStrategy::Reconnect;
};

}  // namespace foundation
