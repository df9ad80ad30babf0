#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// The codes of google.rpc.Status.
ENUM(StatusCode, int32_t, DoNotUse = -1, Ok, Cancelled, Unknown, InvalidArgument, DeadlineExceeded, NotFound,
     AlreadyExists, PermissionDenied, ResourceExhausted, FailedPrecondition, Aborted, OutOfRange,
     Unimplemented, Internal, Unavailable, DataLoss, Unauthenticated)

// Why the configuration service refused a request, in its own words.
struct ConfigurationApiException {
  std::string Message, Cause;
  StatusCode Code = StatusCode::Unknown;
  std::vector<json::Value> Details;  // each tells its kind in "@type"

  // Accepts any response.
  static ConfigurationApiException FromPlatformNetworkResponse(const NetworkResponse& response);
  std::string ToString() const;
};

}  // namespace platform
