#pragma once

namespace match {

// The version that client and match server must have in common. Replays store it.
inline constexpr int32_t kGameplayVersion = 650;
inline constexpr std::string_view kReplayVersion = "650";

}  // namespace match
