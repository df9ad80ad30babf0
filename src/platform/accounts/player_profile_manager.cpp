/*
 * Keeps the player's own profile in memory and in the preferences, and exchanges profiles with
 * other players as public cloud documents. The constructor reads the cached copy, so a profile can
 * be there before the cloud answers. Fetching the own profile is a public fetch with a single id,
 * whose result replaces the cached copy. Publishing updates the cached copy first and then uploads
 * it.
 */
#include "platform/accounts/player_profile_manager.h"

#include "engine/core/preferences.h"
#include "engine/core/ref.h"

FIELDS(platform::PlayerProfile, {"name", &R::Name}, {"accountId", &R::AccountID}, {"region", &R::Region},
       {"pictureURL", &R::PictureURL}, {"metadata", &R::Metadata})

namespace platform {

static constexpr const char* Document = "orvane-platform-player-profile";

// The cache key uses only the last part of storagePath: data/slot1 gives slot1-playerProfile.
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
      // Text that can't be read is logged and stays stored until the next Keep overwrites it.
      _profile = json::Read<platform::PlayerProfile>(json::Parse(core::Preferences::GetText(_storageKey)));
    } catch (const std::exception& error) {
      _logger->LogWarning(
          error, "Failed to load cached player profile; stored data may be corrupt and will be ignored.");
    }
}

// Returns true once it has reported the error, and the caller must then return without using the
// client.
bool PlayerProfileManager::FailIfNotReady(const CloudSaveClient::Failure& error) const {
  if (_cloudSaveClient->IsReady()) return false;
  if (error)
    error({400, "Player Profile didn't finish initialization because the player is not yet authenticated."});
  return true;
}

// Captures the logger and not this, so it doesn't depend on the manager's lifetime. The failure is
// logged even if error is null.
CloudSaveClient::Failure PlayerProfileManager::Logged(const std::string& action,
                                                      CloudSaveClient::Failure error) const {
  return [logger = _logger, action, error = std::move(error)](const CloudSaveError& reason) {
    logger->LogError("Failed to {0}: {1}", {action, reason.ErrorMessage});
    if (error) error(reason);
  };
}

void PlayerProfileManager::Keep(platform::PlayerProfile profile) {
  _profile = std::move(profile);
  core::Preferences::SetText(_storageKey, json::Write(json::From(*_profile)));
  core::Preferences::Save();
}

void PlayerProfileManager::FetchPublicPlayerProfiles(const std::vector<std::string>& accountIds,
                                                     Success<Profiles> success,
                                                     CloudSaveClient::Failure error) {
  if (FailIfNotReady(error)) return;
  using Documents = std::vector<foundation::PublicDocument<platform::PlayerProfile>>;
  _cloudSaveClient->FetchPublicDocuments<platform::PlayerProfile>(
      Document, accountIds,
      [success = std::move(success)](const Documents& documents) {
        Profiles profiles;
        for (const auto& [accountId, profile] : documents) profiles[accountId] = profile;
        if (success) success(profiles);
      },
      Logged("fetch public player profiles", std::move(error)));
}

void PlayerProfileManager::FetchPlayerProfile(Success<platform::PlayerProfile> success,
                                              CloudSaveClient::Failure error) {
  const std::string id = _identification->Player.AccountId;
  // error is copied, not moved, since it is needed twice: for a missing profile and for a failed
  // request.
  FetchPublicPlayerProfiles(
      {id},
      [self = core::Ref<PlayerProfileManager>(this), id, success = std::move(success),
       error](const Profiles& profiles) {
        const auto own = profiles.find(id);
        // A request can succeed without returning a profile for this id, which is reported here as
        // 404.
        if (own == profiles.end()) {
          if (error) error({404, "Player Profile not found"});
          return;
        }
        // The manager may be gone when the answer arrives; then nothing is cached, but the caller
        // still gets the profile.
        if (self) self->Keep(own->second);
        if (success) success(own->second);
      },
      error);
}

void PlayerProfileManager::PublishPlayerProfile(platform::PlayerProfile profile,
                                                Success<platform::PlayerProfile> success,
                                                CloudSaveClient::Failure error) {
  if (FailIfNotReady(error)) return;
  // Replaces whatever id the caller set, so a profile is published under the current player's id.
  profile.AccountID = _identification->Player.AccountId;
  // Stored before the upload, so the new profile stays in the local cache even if the upload
  // fails.
  Keep(profile);
  _cloudSaveClient->PublishPublicDocument(
      Document, profile,
      [profile, success = std::move(success)](const auto&) {
        if (success) success(profile);
      },
      Logged("publish player profile", std::move(error)));
}

}  // namespace platform
