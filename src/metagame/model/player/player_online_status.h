#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

ENUM(PlayerOnlineStatus, int32_t, Online, Offline, Playing, Finding)

// Only who is offline can't be reached: others are in a match, or look for one.
constexpr bool IsOnline(PlayerOnlineStatus status) { return status != PlayerOnlineStatus::Offline; }

// As answers say it: "online", "playing".
struct PlayerOnlineStatusUtils {
  static PlayerOnlineStatus Convert(std::string_view text);  // anything unknown: offline
  static std::string_view Convert(PlayerOnlineStatus status);
};

}  // namespace metagame
