#pragma once

namespace match {

// Who plays a bullseye game, against the machine.
inline constexpr int16_t kBullseyePlayer = 1;

}  // namespace match
