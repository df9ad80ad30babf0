/*
 * Names the fields of the A/B test records for the engine's field tables, and builds the texts
 * that AudienceException and ConversionPair show.
 */
#include "platform/api/service_records.h"

#include "engine/core/fields.h"

FIELDS(platform::ABTestTest, {"name", &R::name}, {"group", &R::group}, {"version", &R::version},
       {"state", &R::state}, {"isSegxpExperiment", &R::isSegxpExperiment})
FIELDS(platform::SegXPTracking, {"trackingKey", &R::trackingKey}, {"trackingValue", &R::trackingValue})
FIELDS(platform::ABTestConfig, {"tests", &R::tests}, {"SegXPTracking", &R::SegXPTracking})

namespace platform {

static std::string Describe(int32_t statusCode) {
  switch (statusCode) {
    case 400: return "bad request: ";
    case 401: return "unauthorized access: ";
    case 404: return "success on communication, but no entity was found: ";
    case 500: return "internal server error: ";
    default: return "unknown error: ";
  }
}

// The status text goes in front of the reason: 401 with "no token" gives "unauthorized access: no
// token". Without a reason the message ends after the colon and the space.
AudienceException::AudienceException(int32_t statusCode, const std::string& reason)
    : Error(Describe(statusCode) + reason), StatusCode(statusCode) {}

std::string ConversionPair::ToString() const {
  const auto text = [](const Currency& c) { return std::to_string(c.Amount) + "(" + c.Type + ")"; };
  return text(Source) + " -> " + text(Target);
}

}  // namespace platform
