#pragma once

namespace metagame {

// What clients offer after a match, and the back end grants.
inline constexpr int32_t kMostRematches = 2;          // of a tour match, one after the other
inline constexpr int64_t kOneTimeOfferSeconds = 600;  // from the result screen on

}  // namespace metagame
