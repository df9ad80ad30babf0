#pragma once

namespace platform {

// The headers that tell web services who asks. Only the token proves it.
inline constexpr const char *PlayerIdHeader = "Orvane-Platform-Player-Id",
                            *PlayerTokenHeader = "Orvane-Platform-Player-Token";

// For requests that cost or bring something. The value is the player's id, "/", and a key that only
// repetitions of the same request share. The service acts once and gives all of them the same answer.
inline constexpr const char* IdempotencyKeyHeader = "Idempotency-Key";

}  // namespace platform
