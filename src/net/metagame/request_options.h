#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

// The usual ones: after a failure the game goes on, and only who asked hears of it; or it recovers.
inline const MetagameClientQueueRequestOptions kMayFail{.ErrorHandlingStrategy =
                                                            MetagameErrorHandlingStrategy::None},
    kRecovers{.ErrorHandlingStrategy = MetagameErrorHandlingStrategy::Recover};

}  // namespace net
