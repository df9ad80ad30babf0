#include "metagame/player/metagame_login_client.h"

#include "engine/core/environment.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "engine/device/information.h"
#include "engine/http/http_client.h"
#include "foundation/device/build_info.h"
#include "foundation/device/region.h"
#include "foundation/metrics/startup_loading_time_analytics.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

using foundation::BuildInfo;
using platform::ObservabilityToolsWrapper;

core::Task<MetagameLoginClient::Answer> MetagameLoginClient::CreatePlayer(AgeRange age) {
  return LogIn("metagame.playerHandler.create", "CreatePlayer_GetBundlesVersion_success",
               json::Object({{"name", nullptr}}), age);
}

core::Task<MetagameLoginClient::Answer> MetagameLoginClient::AuthenticatePlayer(std::string accessToken,
                                                                                AgeRange age,
                                                                                bool sharesToken) {
  json::Value parameters = json::Object();
  if (!accessToken.empty()) parameters.Set("accessToken", accessToken);
  if (sharesToken) parameters.Set("isRestored", true);
  return LogIn("metagame.playerHandler.authenticate", "AuthenticatePlayer_success", std::move(parameters),
               age);
}

core::Task<MetagameLoginClient::Answer> MetagameLoginClient::LogIn(std::string route, const char* step,
                                                                   json::Value parameters, AgeRange age) {
  try {
    co_await GetBundlesVersion();
  } catch (const std::exception& error) {
    platform::Logger::LogError(error, "Error requesting Asset Bundle Url");
    constexpr const char* noBundles = "DOZ-437";
    throw net::MetagameClientResponseException(route, {noBundles, error.what(), json::Object()});
  }
  {
    const foundation::TimedStep preparing(_timing, "MetagameLoginClient", step);
    const CountryInfo country = co_await FetchPlayerCountry();
    if (!_documents.empty()) parameters.Set("documents", _documents);
    parameters.Set("clientVersion", BuildInfo::AppVersion());
    parameters.Set("remoteConfigPayload", RemoteConfigQueryParams(country));
    parameters.Set("locale", foundation::Region::Id());
    parameters.Set("ageRange", json::Object({{"ageLowerBound", age.Lower}, {"ageUpperBound", age.Upper}}));
  }

  core::CompletionSource<Answer> source;
  auto answer = source.GetTask();
  auto fail = [source, route](const net::MetagameClientErrorResponse& error) {
    source.Fail(std::make_exception_ptr(net::MetagameClientResponseException(route, error)));
  };
  // Only the callbacks keep `source`: if the connection drops them without an answer, the login ends, too.
  auto succeed = [source = std::move(source)](const json::Value& payload) {
    const auto text = [&](const char* key) {
      return payload[key].IsText() ? payload[key].Text() : std::string();
    };
    const std::string newToken = text("newPlayerAccessToken");
    source.Complete({newToken.empty() ? text("playerAccessToken") : newToken, text("playerPublicID"),
                     payload["remoteConfigs"].IsObject() ? payload["remoteConfigs"] : json::Object(),
                     payload["time"].IsNumber() ? payload["time"].Int() : 0, text("serverStack"),
                     text("documents")});
  };
  _client->Request(route, parameters, std::move(succeed), std::move(fail));
  Answer loggedIn = co_await answer;
  _documents = loggedIn.Documents;
  co_return loggedIn;
}

core::Task<> MetagameLoginClient::GetBundlesVersion() {
  if (_assetBundleVersion) co_return;
  const std::string url = co_await _bundlesStorageUrl();
  const std::string version = url.substr(url.rfind('/') + 1);
  _assetBundleVersion = version.empty() ? "local" : version;
}

core::Task<MetagameLoginClient::CountryInfo> MetagameLoginClient::FetchPlayerCountry() {
  constexpr double patience = 1.5;  // seconds; the login waits for this
  CountryInfo country;
  try {
    http::Request request{core::Environment::At("country").Url()};
    request.timeout = patience;
    const http::Response response = co_await http::Send(std::move(request));
    if (!response.IsSuccess()) throw core::InvalidOperation("status " + std::to_string(response.status));
    const json::Value answer = json::Parse(response.body, "country");
    country = {json::ToText(answer["countryCode"]), json::ToText(answer["regionCode"])};
    if (!country.countryCode.empty()) core::Preferences::SetText("playerCountryCode", country.countryCode);
    ObservabilityToolsWrapper::AddSessionProperty("playerCountryCode", country.countryCode);
    ObservabilityToolsWrapper::AddSessionProperty("playerRegionCode", country.regionCode);
  } catch (const core::Error& error) {
    platform::Logger::LogError(error, "[COUNTRY BY IP]");
    ObservabilityToolsWrapper::LogError(std::string("Failed to fetch player's country code: ") + error.what(),
                                        {});
  }
  co_return country;
}

json::Value MetagameLoginClient::RemoteConfigQueryParams(const CountryInfo& country) const {
  const device::Information device = device::Information::Read();
  const InstallationFacts facts = _facts();
  const std::string tier = core::IsBlank(facts.DeviceTier) ? "Undefined" : facts.DeviceTier;
  ObservabilityToolsWrapper::AddSessionProperty("playerDeviceTier", tier);
  return json::Object({{"region", foundation::Region::Id()},
                       {"language", device.language},
                       {"os_v", device.systemVersion},
                       {"device_type", device.model},
                       {"adid", facts.AdId},
                       {"activation_date", facts.ActivationDate},
                       {"fiu", facts.FirstInstallId},
                       {"fresh_install", facts.IsFirstSession ? "True" : "False"},
                       {"platform", "android"},
                       {"lib_v", "2.1.0"},
                       {"build_n", BuildInfo::BuildNumber()},
                       {"game_v", BuildInfo::AppVersion()},
                       {"bundle_id", facts.BundleId},
                       {"asset_bundle_version", *_assetBundleVersion},
                       {"store_country_code", core::Preferences::GetText("playerStoreCountryCode")},
                       {"country", country.countryCode},
                       {"region_code", country.regionCode},
                       {"deviceTier", tier}});
}

}  // namespace metagame
