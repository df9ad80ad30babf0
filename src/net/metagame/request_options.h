#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

// The usual options. After a failure, kMayFail only tells the caller. kRetryOrRestart connects again and repeats
// the request, or restarts the game, depending on the error.
inline const MetagameClientQueueRequestOptions kMayFail{.ErrorHandlingStrategy =
                                                            MetagameErrorHandlingStrategy::None},
    kRetryOrRestart{.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::Recover};

// For requests that give the player something. If the connection is lost before the answer, the request is
// repeated, and the back end repeats its answer. After other errors, `otherwise` decides.
inline MetagameClientQueueRequestOptions AnswerRecoveryOptions(
    MetagameCustomErrorHandlingStrategy otherwise) {
  return {.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::Recover,
          .CustomErrorHandlingStrategy =
              [otherwise = std::move(otherwise)](const MetagameClientErrorResponse& error) {
                return error.IsConnectionError() ? MetagameErrorHandlingStrategy::Recover : otherwise(error);
              }};
}

// The same, but a refusal is final, and only the caller is told.
inline const MetagameClientQueueRequestOptions kClaim = AnswerRecoveryOptions(
    [](const MetagameClientErrorResponse&) { return MetagameErrorHandlingStrategy::None; });

// Seconds to wait after a failed automatic update before the next one, so that many clients don't overload
// the back end.
inline constexpr double kPauseAfterFailure = 30;

// Failures are also recorded by crash reporting.
inline MetagameClientQueueRequestOptions Recorded(MetagameClientQueueRequestOptions options = {}) {
  options.IsFailureRecorded = true;
  return options;
}

}  // namespace net
