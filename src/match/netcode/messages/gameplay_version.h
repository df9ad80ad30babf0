#pragma once

namespace match {

// What client and match server must have in common, and what a replay was recorded with.
inline constexpr int32_t kGameplayVersion = 650;
inline constexpr std::string_view kReplayVersion = "650";

}  // namespace match
