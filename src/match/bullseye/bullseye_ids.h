#pragma once

namespace match {

// The id of the player in a bullseye game.
inline constexpr int16_t kBullseyePlayer = 1;

}  // namespace match
