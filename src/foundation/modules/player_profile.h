#pragma once

#include "engine/core/event.h"

namespace foundation {

// Who plays on this installation, as the last login said.
struct PlayerProfile {
  static std::string PlayerId();
  static void SetPlayerId(const std::string& id);  // an empty one is ignored
  static inline core::Event<> PlayerIdChanged;
};

}  // namespace foundation
