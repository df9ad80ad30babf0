#pragma once

#include "engine/core/event.h"

namespace foundation {

// The player on this installation, as of the last login.
struct PlayerProfile {
  static std::string PlayerId();
  static void SetPlayerId(const std::string& id);  // an empty one is ignored
  static inline core::Event<> PlayerIdChanged;
};

}  // namespace foundation
