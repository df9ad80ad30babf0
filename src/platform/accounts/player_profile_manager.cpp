#include "platform/accounts/player_profile_manager.h"

#include "engine/core/preferences.h"

FIELDS(platform::PlayerProfile, {"name", &R::Name}, {"accountId", &R::AccountID}, {"region", &R::Region},
       {"pictureURL", &R::PictureURL}, {"metadata", &R::Metadata})

namespace platform {

static constexpr const char* Document = "orvane-platform-player-profile";

PlayerProfileManager::PlayerProfileManager(const std::filesystem::path& storagePath,
                                           std::shared_ptr<CloudSaveClient> cloudSaveClient,
                                           std::shared_ptr<const Identification> identification,
                                           std::shared_ptr<IPlatformLogger> logger)
    : _storageKey(storagePath.filename().string() + "-playerProfile"),
      _cloudSaveClient(std::move(cloudSaveClient)),
      _identification(std::move(identification)),
      _logger(std::move(logger)) {
  _logger->WithPrefix("[PlayerProfile]");
  if (core::Preferences::Has(_storageKey)) try {
      _profile = json::Read<platform::PlayerProfile>(json::Parse(core::Preferences::GetText(_storageKey)));
    } catch (const std::exception& error) {
      _logger->LogWarning(
          error, "Failed to load cached player profile; stored data may be corrupt and will be ignored.");
    }
}

void PlayerProfileManager::FetchPublicPlayerProfiles(const std::vector<std::string>& accountIds,
                                                     std::function<void(const Profiles&)> success,
                                                     CloudSaveClient::Failure error) {
  using Documents = std::vector<foundation::PublicDocument<platform::PlayerProfile>>;
  _cloudSaveClient->FetchPublicDocuments<platform::PlayerProfile>(
      Document, accountIds,
      [success = std::move(success)](const Documents& documents) {
        Profiles profiles;
        for (const auto& [accountId, profile] : documents) profiles[accountId] = profile;
        if (success) success(profiles);
      },
      std::move(error));
}

void PlayerProfileManager::PublishPlayerProfile(platform::PlayerProfile profile,
                                                std::function<void()> success,
                                                CloudSaveClient::Failure error) {
  profile.AccountID = _identification->Player.AccountId;
  _profile = std::move(profile);
  core::Preferences::SetText(_storageKey, json::Write(json::From(*_profile)));
  core::Preferences::Save();
  _cloudSaveClient->PublishPublicDocument(
      Document, *_profile,
      [success = std::move(success)](const auto&) {
        if (success) success();
      },
      std::move(error));
}

}  // namespace platform
