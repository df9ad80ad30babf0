#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"

namespace http {
struct Response;
}

namespace platform {

// Describes a failed request: with the message from one of the platform's own services, or else with the
// status and the beginning of the body.
NetworkResponseError BuildNetworkResponseError(const http::Response& response, bool isPlatformHost,
                                               IPlatformLogger& logger);

}  // namespace platform
