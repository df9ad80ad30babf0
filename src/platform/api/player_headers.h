#pragma once

namespace platform {

// The pair that tells web services who asks. The token alone proves it.
inline constexpr const char *PlayerIdHeader = "Orvane-Platform-Player-Id",
                            *PlayerTokenHeader = "Orvane-Platform-Player-Token";

// Of requests that cost or bring something: the player's id, "/", and what is the same in all repetitions alone. The
// service acts once and answers all of them alike.
inline constexpr const char* IdempotencyKeyHeader = "Idempotency-Key";

}  // namespace platform
