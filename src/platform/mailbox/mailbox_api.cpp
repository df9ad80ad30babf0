#include "platform/mailbox/mailbox_api.h"

#include "engine/core/text.h"
#include "engine/http/url.h"
#include "platform/http/platform_service_hosts.h"
#include "platform/modules/idempotency_header.h"
#include "platform/service_url.h"

namespace platform {

// Lists may contain nulls.
struct ClaimsApiResponse {
  std::vector<std::optional<Claim>> claims;
};
struct AddClaimApiResponse {
  std::vector<std::optional<Claim>> successfulClaims;
};
struct ClaimResponse {
  std::string message;
  bool success = false;
};

}  // namespace platform

FIELDS(platform::Mail, {"Id", &R::Id, json::Plain, "id"}, {"Type", &R::Type, json::Plain, "type"},
       {"ReleaseEpoch", &R::ReleaseEpoch, json::Plain, "releaseEpoch"},
       {"Title", &R::Title, json::Plain, "title"}, {"Metadata", &R::Metadata, json::Plain, "metadata"},
       {"Values", &R::Values, json::Plain, "values"}, {"Message", &R::Message, json::Plain, "message"},
       {"Resources", &R::Resources, json::Plain, "resources"},
       {"Claimed", &R::Claimed, json::Plain, "claimed"})
FIELDS(platform::Claim, {"Id", &R::Id, json::Plain, "id"}, {"Type", &R::Type, json::Plain, "type"},
       {"ReleaseEpoch", &R::ReleaseEpoch, json::Plain, "releaseEpoch"},
       {"Message", &R::Message, json::Plain, "message"},
       {"Resources", &R::Resources, json::Plain, "resources"},
       {"Claimed", &R::Claimed, json::Plain, "claimed"})
FIELDS(platform::ClaimsApiResponse, {"claims", &R::claims})
FIELDS(platform::AddClaimApiResponse, {"successfulClaims", &R::successfulClaims})
FIELDS(platform::ClaimResponse, {"message", &R::message}, {"success", &R::success})

namespace platform {

MailboxApi::MailboxApi(std::shared_ptr<IPlatformNetworking> networking,
                       std::shared_ptr<const Identification> identification,
                       std::shared_ptr<const DeviceRecord> device, const MailboxOptions& options)
    : _networking(std::move(networking)),
      _identification(std::move(identification)),
      _device(std::move(device)),
      _project(options.MailboxProjectIdOverride) {}

std::string MailboxApi::Project() const {
  return http::PercentEncoded(_project.empty() ? _identification->TenantId() : _project);
}

NetworkRequest MailboxApi::PlayersRequest(HTTPMethod method, const std::string& version,
                                          const std::string& path) const {
  return {.Method = method,
          .Url = ServiceUrl(PlatformServiceHosts().MailboxHost) + version + "/games/" + Project() +
                 "/players/" + http::PercentEncoded(_identification->Player.AccountId) + "/claims" + path};
}

static std::optional<MailboxException> MailboxErrorOf(const NetworkResponse& response) {
  if (!response.Error) return std::nullopt;
  return MailboxException(
      "HTTP " + std::to_string(response.StatusCode) + ", Error: " + response.Error->Message,
      response.StatusCode);
}

template <class T>
static Result<std::vector<T>> WithoutHoles(const NetworkResponse& response,
                                           const std::vector<std::optional<T>>& list) {
  if (const auto error = MailboxErrorOf(response)) return Result<std::vector<T>>::Error(*error);
  std::vector<T> items;
  for (const auto& item : list)
    if (item) items.push_back(*item);
  return items;
}

core::Task<Result<std::vector<Mail>>> MailboxApi::GetMails() const {
  NetworkRequest request{
      .Method = HTTPMethod::Get,
      .Url = ServiceUrl(PlatformServiceHosts().MailboxHost) + "/public/" + Project() + "/news"};
  request.QueryParameters = {
      {"player", _identification->Player.AccountId},
      {"platform", _device->System.Platform == PlatformType::Android ? "android" : "ios"},
      {"region", _device->Region.CountryCode},
      {"language", _device->Region.LanguageCode},
      {"build_number", _identification->GameBuildNumber}};
  const auto response =
      co_await _networking->SendRequestAsync<std::vector<std::optional<Mail>>>(std::move(request));
  co_return WithoutHoles(response, response.Data);
}

core::Task<Result<std::vector<Claim>>> MailboxApi::GetClaims() const {
  const auto response =
      co_await _networking->SendRequestAsync<ClaimsApiResponse>(PlayersRequest(HTTPMethod::Get, "", ""));
  co_return WithoutHoles(response, response.Data.claims);
}

core::Task<Result<>> MailboxApi::PutClaim(std::string version, std::string claimId) const {
  NetworkRequest request =
      PlayersRequest(HTTPMethod::Put, version, "/" + http::PercentEncoded(claimId) + "/claim");
  request.Headers = IdempotencyHeader(_identification->Player.AccountId);
  const auto response = co_await _networking->SendRequestAsync<ClaimResponse>(std::move(request));
  if (const auto error = MailboxErrorOf(response)) co_return Result<>::Error(*error);
  if (response.DeserializationException)
    co_return Result<>::Error(MailboxException("Claim response data is null"));
  if (response.Data.success) co_return Result<>::Success();
  const std::string& reason = response.Data.message;
  co_return Result<>::Error(MailboxException(reason.empty() ? "Claim was not successful" : reason));
}

core::Task<Result<std::vector<Claim>>> MailboxApi::AddClaim(std::string message, json::Value resources,
                                                            std::string sourceName,
                                                            std::string sourceId) const {
  for (const auto& [text, reason] :
       {std::pair(&message, "Message is required"), std::pair(&sourceName, "Source name is required"),
        std::pair(&sourceId, "Source ID is required")})
    if (core::IsBlank(*text)) co_return Result<std::vector<Claim>>::Error(MailboxException(reason));
  NetworkRequest request = PlayersRequest(HTTPMethod::Post, "/v2", "");
  if (resources.IsNull()) resources = json::Object();
  request.Body =
      json::Write(json::Object({{"claim", json::Object({{"message", message}, {"resources", resources}})},
                                {"source", json::Object({{"name", sourceName}, {"id", sourceId}})}}));
  const auto response = co_await _networking->SendRequestAsync<AddClaimApiResponse>(std::move(request));
  co_return WithoutHoles(response, response.Data.successfulClaims);
}

}  // namespace platform
