#pragma once

#include "engine/core/enumeration.h"

namespace metagame {

ENUM(PlayerOnlineStatus, int32_t, Online, Offline, Playing, Finding)

// Players in a match, or looking for one, count as online.
constexpr bool IsOnline(PlayerOnlineStatus status) { return status != PlayerOnlineStatus::Offline; }

// Converts between statuses and the back end's words for them, such as "online" and "playing".
struct PlayerOnlineStatusUtils {
  static PlayerOnlineStatus Convert(std::string_view text);  // Offline if unknown
  static std::string_view Convert(PlayerOnlineStatus status);
};

}  // namespace metagame
