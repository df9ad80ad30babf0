#pragma once

namespace match {

// The two players of a bullseye game.
inline constexpr int16_t kBullseyePlayer = 1, kBullseyeMachine = 2;

}  // namespace match
