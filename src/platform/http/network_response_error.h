#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"

namespace http {
struct Response;
}

namespace platform {

// What to tell of a failed request: the message that the platform's own services answer, or else the status
// with the beginning of the body.
NetworkResponseError BuildNetworkResponseError(const http::Response& response, bool isPlatformHost,
                                               IPlatformLogger& logger);

}  // namespace platform
