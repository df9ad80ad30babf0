#pragma once

namespace platform {

// The pair that tells web services who asks. The token alone proves it.
inline constexpr const char *PlayerIdHeader = "Orvane-Platform-Player-Id",
                            *PlayerTokenHeader = "Orvane-Platform-Player-Token";

}  // namespace platform
