#pragma once

#include "net/metagame/request_lanes.h"

namespace metagame {

// How a session begins: with a new account, or with the one whose token is kept here. Ends with its session.
class MetagameLoginClient final : public core::Object {
 public:
  // What analytics know of this installation; the back end chooses the player's remote configuration by it.
  struct InstallationFacts {
    std::string AdId, ActivationDate, FirstInstallId, BundleId;
    bool IsFirstSession = false;
    std::string DeviceTier;
  };
  struct AgeRange {
    int32_t Lower = 0, Upper = 0;
  };
  struct Answer {
    std::string AccessToken, PublicId;  // empty: the ones known stay
    json::Value RemoteConfigs;
    int64_t Time = 0;                    // the server's, in milliseconds
    std::string ServerStack, Documents;  // the latter's version
  };

  MetagameLoginClient(std::shared_ptr<net::IMetagameClient> client,
                      std::function<core::Task<std::string>()> bundlesStorageUrl,
                      std::function<InstallationFacts()> facts)
      : _client(std::move(client)),
        _bundlesStorageUrl(std::move(bundlesStorageUrl)),
        _facts(std::move(facts)) {}

  // Both fail with a net::MetagameClientResponseException: "DOZ-437" when nobody says where bundles are.
  core::Task<Answer> CreatePlayer(AgeRange age);
  // One that shares its token with another device gets one of its own.
  core::Task<Answer> AuthenticatePlayer(std::string accessToken, AgeRange age, bool sharesToken = false);

 private:
  struct CountryInfo {
    std::string countryCode, regionCode;
  };

  core::Task<Answer> LogIn(std::string route, json::Value parameters, AgeRange age);
  core::Task<> GetBundlesVersion();
  static core::Task<CountryInfo> FetchPlayerCountry();  // empty when nobody tells it in time
  json::Value RemoteConfigQueryParams(const CountryInfo& country) const;

  const std::shared_ptr<net::IMetagameClient> _client;
  const std::function<core::Task<std::string>()> _bundlesStorageUrl;
  const std::function<InstallationFacts()> _facts;
  std::optional<std::string> _assetBundleVersion;  // once it is known
  // What the last login brought: the next one, in the middle of the session, keeps it.
  std::string _documents;
};

}  // namespace metagame
