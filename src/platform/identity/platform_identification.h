#pragma once

#include "foundation/values/generators.h"
#include "platform/api/identification.h"
#include "platform/api/platform_options.h"
#include "platform/api/player_account.h"
#include "platform/api/tracking_transparency.h"
#include "platform/identity/player_storage.h"

namespace platform {

// Ids that the device keeps outside of the game's files. Empty strings mean unknown.
struct DeviceIdentity {
  std::string deviceId;  // stays the same when the game is installed again
  std::string legacyInstallId, legacyFirstInstallId;
  int64_t legacyFirstInstallTimestamp = 0;  // Unix seconds
};

// Keeps this installation's record in a file, and updates the player in it when their account changes.
class PlatformIdentification final : public Identification {
 public:
  static constexpr std::string_view PLATFORM_VERSION = "1.55.2-alpha-retry-popup.1";
  using Dates = std::shared_ptr<const foundation::IDateGenerator>;

  PlatformIdentification(const OrvanePlatformOptions& options, const std::filesystem::path& storageFolder,
                         PlatformPlayer player, std::shared_ptr<const ITrackingTransparency> tracking,
                         DeviceIdentity device = {},
                         Dates dates = std::make_shared<foundation::DateGenerator>());

  void Initialize();                                // loads the record and begins a session
  void UpdatePlayer(const PlayerAccount& account);  // call when the current account has changed

  std::string AdId() const override { return _tracking->AdvertisementId(); }
  core::TimeSpan SessionDuration() const { return _dates->Now() - CurrentSessionStartDate; }

 private:
  bool Load();
  void Generate();
  void AdoptLegacyInstalls();
  void Verify() const;
  void Save() const;

  const std::filesystem::path _folder;
  const PlayerStorage _playerStorage;
  const FilePersistency _file;
  const std::shared_ptr<const ITrackingTransparency> _tracking;
  const DeviceIdentity _device;
  const Dates _dates;
};

}  // namespace platform
