#pragma once

#include "platform/accounts/cloud_save_client.h"

namespace platform {

// What other players may see of a player.
struct PlayerProfile {
  std::string Name, AccountID, Region, PictureURL;
  std::map<std::string, std::string> Metadata;
};

// Keeps the player's public profile in the cloud save, and a copy of it on this device. Callbacks may be
// null.
class PlayerProfileManager final : public core::Object {
 public:
  using Profiles = std::map<std::string, platform::PlayerProfile>;  // by account id
  template <class T>
  using Success = CloudSaveClient::Success<T>;

  PlayerProfileManager(const std::filesystem::path& storagePath,
                       std::shared_ptr<CloudSaveClient> cloudSaveClient,
                       std::shared_ptr<const Identification> identification,
                       std::shared_ptr<IPlatformLogger> logger);

  const std::optional<platform::PlayerProfile>& PlayerProfile() const { return _profile; }
  void FetchPlayerProfile(Success<platform::PlayerProfile> success, CloudSaveClient::Failure error);
  void FetchPublicPlayerProfiles(const std::vector<std::string>& accountIds, Success<Profiles> success,
                                 CloudSaveClient::Failure error);
  // Changes the device's copy at once, even if publishing fails later.
  void PublishPlayerProfile(platform::PlayerProfile profile, Success<platform::PlayerProfile> success,
                            CloudSaveClient::Failure error);

 private:
  CloudSaveClient::Failure Logged(const std::string& action, CloudSaveClient::Failure error) const;
  // Calls `error` and returns true if the player isn't authenticated yet.
  bool FailIfNotReady(const CloudSaveClient::Failure& error) const;
  void Keep(platform::PlayerProfile profile);

  const std::string _storageKey;
  const std::shared_ptr<CloudSaveClient> _cloudSaveClient;
  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<IPlatformLogger> _logger;
  std::optional<platform::PlayerProfile> _profile;
};

}  // namespace platform
