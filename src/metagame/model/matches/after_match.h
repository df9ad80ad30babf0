#pragma once

namespace metagame {

// Limits for what clients offer after a match and the back end grants.
inline constexpr int32_t kMaxRematches = 2;           // in a row, after a tour match
inline constexpr int64_t kOneTimeOfferSeconds = 600;  // from the result screen on

}  // namespace metagame
