#pragma once

#include "engine/core/enumeration.h"

namespace foundation {

// What the game does when the player wants to try again after a lost connection. RestartGame is for modes
// that can't go on without a new session.
ENUM(ReconnectionStrategy, int32_t, Reconnect, RestartGame)

struct ReconnectionStrategySelector {
  static void SelectStrategy(ReconnectionStrategy strategy) { _selected = strategy; }
  static ReconnectionStrategy GetSelectedStrategy() { return _selected; }

 private:
  static inline ReconnectionStrategy _selected = ReconnectionStrategy::Reconnect;
};

}  // namespace foundation
