/*
 * Sends a device's push token to the push service and turns the answer into a Result.
 * RegisterDeviceToken puts the tenant and the kind of device into the address and the request's
 * fields into a JSON body, then lets HandleResponse judge the answer.
 */
#include "platform/notifications/push_api_client.h"

#include "engine/core/text.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

FIELDS(platform::RegisterTokenRequest, {"user_id", &R::UserId}, {"token", &R::Token}, {"locale", &R::Locale},
       {"region", &R::Region}, {"tz", &R::Timezone}, {"build_n", &R::BuildNumber}, {"adid", &R::Adid})

namespace platform {

Result<> HandleResponse(const NetworkResponse& response) {
  const int32_t status = response.StatusCode;
  // Both conditions must hold. A 200 that comes with an error ends in the default case as
  // "unexpected error: 200", and so does a 201 with its own number.
  if (!response.Error && status == 200) return {};
  const auto failed = [](const std::string& reason) { return Result<>::Error(core::Error(reason)); };
  switch (status) {
    case 400: return failed("bad request");
    case 401: return failed("unauthorized");
    case 404: return failed("not found");
    case 500: return failed("internal server error");
    default: return failed("unexpected error: " + std::to_string(status));
  }
}

static const char* NotifierOf(PlatformType platform) {
  switch (platform) {
    case PlatformType::Android: return "gcm";
    case PlatformType::iOS: return "apns";
    default: return "unknown";
  }
}

// The parameters are taken by value, so they live in the coroutine until the answer arrives.
core::Task<Result<>> RegisterDeviceToken(std::shared_ptr<IPlatformNetworking> networking,
                                         PlatformType platform, std::string tenantId,
                                         RegisterTokenRequest request) {
  // Colons in the tenant become underscores: "a:b" is sent as "a_b".
  NetworkRequest message{.Method = HTTPMethod::Post,
                         .Url = ServiceUrl(PlatformServiceHosts().PushApiHost) + "/apps/" +
                                core::Replace(tenantId, ":", "_") + "/notifiers/" + NotifierOf(platform) +
                                "/device"};
  message.Body = JsonBody(request);
  co_return HandleResponse(co_await networking->SendRequestAsync<std::string>(std::move(message)));
}

}  // namespace platform
