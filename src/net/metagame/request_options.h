#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

// The usual ones: after a failure the game goes on, and only who asked hears of it; or it recovers.
inline const MetagameClientQueueRequestOptions kMayFail{.ErrorHandlingStrategy =
                                                            MetagameErrorHandlingStrategy::None},
    kRecovers{.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::Recover};

// For whatever gives the player something: once the connection is back, the back end repeats an answer that was lost.
// After other errors holds what `otherwise` says.
inline MetagameClientQueueRequestOptions RecoversAnswer(MetagameCustomErrorHandlingStrategy otherwise) {
  return {.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::Recover,
          .CustomErrorHandlingStrategy = [otherwise = std::move(otherwise)](
                                             const MetagameClientErrorResponse& error) {
            return error.IsOfConnection() ? MetagameErrorHandlingStrategy::Recover : otherwise(error);
          }};
}

// Here a refusal stands, and only who asked hears of it.
inline const MetagameClientQueueRequestOptions kClaim = RecoversAnswer(
    [](const MetagameClientErrorResponse&) { return MetagameErrorHandlingStrategy::None; });

// Who asks by himself for what is out of date rests for so many seconds after a failure: others ask, too.
inline constexpr double kPauseAfterFailure = 30;

// Its failure goes to crash reporting, too.
inline MetagameClientQueueRequestOptions Recorded(MetagameClientQueueRequestOptions options = {}) {
  options.IsFailureRecorded = true;
  return options;
}

}  // namespace net
