#pragma once

#include "net/metagame/request_lanes.h"

namespace foundation {
class IStartupLoadingTimeAnalytics;
}

namespace metagame {

// Logs a session in, with a new account or with the one whose token is stored on this installation. Lives as
// long as the session.
class MetagameLoginClient final : public core::Object {
 public:
  // What analytics know about this installation. The back end uses it to choose the player's remote
  // configuration.
  struct InstallationFacts {
    std::string AdId, ActivationDate, FirstInstallId, BundleId;
    bool IsFirstSession = false;
    std::string DeviceTier;
  };
  struct AgeRange {
    int32_t Lower = 0, Upper = 0;
  };
  struct Answer {
    std::string AccessToken, PublicId;  // empty: keep the current ones
    json::Value RemoteConfigs;
    int64_t Time = 0;                    // the server's, in milliseconds
    std::string ServerStack, Documents;  // `Documents` is the version of the metagame's documents
  };

  MetagameLoginClient(std::shared_ptr<net::IMetagameClient> client,
                      std::function<core::Task<std::string>()> bundlesStorageUrl,
                      std::function<InstallationFacts()> facts,
                      std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> timing)
      : _client(std::move(client)),
        _bundlesStorageUrl(std::move(bundlesStorageUrl)),
        _facts(std::move(facts)),
        _timing(std::move(timing)) {}

  // Both fail with a net::MetagameClientResponseException. Its code is "DOZ-437" if the address of the asset
  // bundles is unknown.
  core::Task<Answer> CreatePlayer(AgeRange age);
  // `sharesToken`: another device uses the same token, so this one gets a token of its own.
  core::Task<Answer> AuthenticatePlayer(std::string accessToken, AgeRange age, bool sharesToken = false);

 private:
  struct CountryInfo {
    std::string countryCode, regionCode;
  };

  // `step` is the name under which the time for preparing the request is reported.
  core::Task<Answer> LogIn(std::string route, const char* step, json::Value parameters, AgeRange age);
  core::Task<> GetBundlesVersion();
  static core::Task<CountryInfo> FetchPlayerCountry();  // empty if it isn't known in time
  json::Value RemoteConfigQueryParams(const CountryInfo& country) const;

  const std::shared_ptr<net::IMetagameClient> _client;
  const std::function<core::Task<std::string>()> _bundlesStorageUrl;
  const std::function<InstallationFacts()> _facts;
  const std::shared_ptr<foundation::IStartupLoadingTimeAnalytics> _timing;
  std::optional<std::string> _assetBundleVersion;  // once it is known
  // The version that the last login brought. Later logins of the same session keep it.
  std::string _documents;
};

}  // namespace metagame
