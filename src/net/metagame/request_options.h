#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

// The usual ones: after a failure the game goes on, and only who asked hears of it; or it recovers.
inline const MetagameClientQueueRequestOptions kMayFail{.ErrorHandlingStrategy =
                                                            MetagameErrorHandlingStrategy::None},
    kRecovers{.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::Recover};

// Its failure goes to crash reporting, too.
inline MetagameClientQueueRequestOptions Recorded(MetagameClientQueueRequestOptions options = {}) {
  options.IsFailureRecorded = true;
  return options;
}

}  // namespace net
