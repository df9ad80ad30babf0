/*
 * Turns each operation of the deep link service into one HTTP request and its answer into a
 * Result. The public methods choose path, body and the JSON member to read, then hand the request
 * to Ask, or to Tell if only success matters. Both judge the response by ErrorOf, so transport
 * errors and bad status codes reach callers in the same form. The object holds no state between
 * calls.
 */
#include "platform/links/deep_link_api.h"

#include "engine/http/url.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/service_url.h"

namespace platform {

// The path is appended as it is, so it must begin with a slash.
static NetworkRequest LinkRequest(HTTPMethod method, const std::string& path) {
  return {.Method = method, .Url = ServiceUrl(PlatformServiceHosts().DeepLinkHost) + path};
}

template <class T>
static NetworkRequest LinkRequest(const std::string& path, const T& body) {
  NetworkRequest request = LinkRequest(HTTPMethod::Post, path);
  request.Body = JsonBody(body);
  return request;
}

// Listing and deleting share these parameters, so both address the same device. Platform, gaid and
// idfa are sent even if empty, aid and idfv only if the device has them.
static NetworkRequest InstallsOf(const Device& device, HTTPMethod method) {
  NetworkRequest request = LinkRequest(method, "/installs");
  request.QueryParameters = {{"platform", device.Platform}, {"gaid", device.Gaid}};
  if (device.Aid) request.QueryParameters.emplace_back("aid", *device.Aid);
  request.QueryParameters.emplace_back("idfa", device.Idfa);
  if (device.Idfv) request.QueryParameters.emplace_back("idfv", *device.Idfv);
  return request;
}

static std::optional<core::Error> ErrorOf(const NetworkResponse& response) {
  // Integer division accepts 200 to 299: 204 / 100 is 2, while 302 / 100 is 3 and counts as an
  // error.
  if (!response.Error && response.StatusCode / 100 == 2) return std::nullopt;
  // A 404 with the body "gone" and no transport error gives "Status Code: 404, Error: , Body:
  // gone".
  std::string message = "Status Code: " + std::to_string(response.StatusCode) + ", Error: ";
  if (response.Error) message += response.Error->Message;
  if (!response.RawData.empty()) message += ", Body: " + response.RawData;
  return core::Error(message);
}

// Reads the result from one named member of the answer. If that can't be read, `isNeeded` decides
// between an error and a default T that counts as success; failed requests are errors in either
// case.
template <class T>
core::Task<Result<T>> DeepLinkApi::Ask(NetworkRequest request, const char* member, bool isNeeded) const {
  const auto response = co_await _networking->SendRequestAsync<json::Value>(std::move(request));
  if (const auto error = ErrorOf(response)) co_return Result<T>::Error(*error);
  try {
    co_return Result<T>(json::Read<T>(response.Data.At(member), json::Lenient, member));
  } catch (const core::Error& error) {
    co_return isNeeded ? Result<T>::Error(error) : Result<T>(T());
  }
}

// For requests whose answer has no content of interest; the body is used only in the error
// message.
core::Task<Result<>> DeepLinkApi::Tell(NetworkRequest request) const {
  const auto response = co_await _networking->SendRequestAsync<std::string>(std::move(request));
  if (const auto error = ErrorOf(response)) co_return Result<>::Error(*error);
  co_return Result<>::Success();
}

core::Task<Result<DeepLink>> DeepLinkApi::CreateDeepLink(const CreateDeepLinkRequest& request) const {
  // The body is serialized before the task is returned, so `request` needn't outlive this call.
  return Ask<DeepLink>(LinkRequest("/deeplink", request), "deep_link");
}
core::Task<Result<DeepLink>> DeepLinkApi::GetDeepLink(const std::string& shortId) const {
  // Encoding keeps characters such as a slash or question mark in the id from changing the path.
  return Ask<DeepLink>(LinkRequest(HTTPMethod::Get, "/deeplink/" + http::PercentEncoded(shortId)),
                       "deep_link");
}

core::Task<Result<InstallEvent>> DeepLinkApi::CreateInstallEvent(
    const CreateInstallEventRequest& request) const {
  // The service may accept an install without returning one; the caller then gets a default
  // InstallEvent.
  return Ask<InstallEvent>(LinkRequest("/install", request), "install", /*isNeeded=*/false);
}
core::Task<Result<>> DeepLinkApi::SendInstallAttribution(
    const TrackInstallAttributionRequest& request) const {
  return Tell(LinkRequest("/install/attribution", request));
}
core::Task<Result<std::vector<InstallEvent>>> DeepLinkApi::ListInstalls(const Device& device) const {
  // The member is needed here, because CrossPromoService takes an empty list as a reason to forget
  // its installs; an unreadable answer must remain an error.
  return Ask<std::vector<InstallEvent>>(InstallsOf(device, HTTPMethod::Get), "installs");
}
core::Task<Result<>> DeepLinkApi::DeleteInstalls(const Device& device) const {
  return Tell(InstallsOf(device, HTTPMethod::Delete));
}

core::Task<Result<CrossPromoClickLink>> DeepLinkApi::CreateCrossPromoClickLink(
    const CreateCrossPromoClickLinkRequest& request) const {
  return Ask<CrossPromoClickLink>(LinkRequest("/cross-promo/click-link", request), "click_link");
}
core::Task<Result<CrossPromoClickLink>> DeepLinkApi::GetClickLinkById(const std::string& clickLinkId) const {
  NetworkRequest request =
      LinkRequest(HTTPMethod::Get, "/cross-promo/click-link/" + http::PercentEncoded(clickLinkId));
  request.Options = {.RequestTimeoutInSeconds = 5,
                     .ExponentialBackoffMaxAttempts = 3,
                     .MaxRetryIntervalInSeconds = 2};  // short, because a popup waits for the link
  return Ask<CrossPromoClickLink>(std::move(request), "click_link");
}
core::Task<Result<CrossPromoCampaign>> DeepLinkApi::CreateCrossPromoCampaign(
    const CreateCrossPromoCampaignRequest& request) const {
  return Ask<CrossPromoCampaign>(LinkRequest("/cross-promo/campaign", request), "campaign");
}

}  // namespace platform
