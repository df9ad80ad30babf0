#include "platform/identity/platform_identification.h"

#include "engine/core/log.h"
#include "foundation/device/build_info.h"

namespace platform {

struct StoredIdentification {
  PlatformPlayer player;
  InstallInfo currentInstall, firstInstall;
  int64_t sessionCount = 0;
  int64_t lastSessionStartTimestamp = 0;
};

}  // namespace platform

FIELDS(platform::InstallInfo, {"player", &R::Player}, {"platformVersion", &R::PlatformVersion},
       {"gameVersion", &R::GameVersion}, {"gameBuildNumber", &R::GameBuildNumber},
       {"gameInstallId", &R::GameInstallId}, {"gameInstallTimestamp", &R::GameInstallTimestamp})
FIELDS(platform::StoredIdentification, {"player", &R::player}, {"currentInstall", &R::currentInstall},
       {"firstInstall", &R::firstInstall}, {"sessionCount", &R::sessionCount},
       {"lastSessionStartTimestamp", &R::lastSessionStartTimestamp})

namespace platform {

PlatformIdentification::PlatformIdentification(const OrvanePlatformOptions& options,
                                               const std::filesystem::path& storageFolder,
                                               PlatformPlayer player,
                                               std::shared_ptr<const ITrackingTransparency> tracking,
                                               DeviceIdentity device, Dates dates)
    : _folder(storageFolder),
      _playerStorage(storageFolder),
      _file(storageFolder / "platform_identification.json"),
      _tracking(std::move(tracking)),
      _device(std::move(device)),
      _dates(std::move(dates)) {
  Player = std::move(player);
  ProjectId = options.ProjectId;
  Environment = options.Environment;
  BundleId = "com.orvaneworks.courtfall";
  PlatformVersion = PLATFORM_VERSION;
  GameVersion = foundation::BuildInfo::AppVersion();
  GameBuildNumber = foundation::BuildInfo::BuildNumber();
  if (GameBuildNumber.empty()) GameBuildNumber = "build-number-not-available";
}

void PlatformIdentification::Initialize() {
  if (!Load()) Generate();
  AdoptLegacyInstalls();
  Verify();
  ++SessionCount;
  CurrentSessionStartDate = _dates->Now();
  if (SessionCount == 1) PreviousSessionStartDate = CurrentSessionStartDate;
  Save();
  logging::Information(
      "[Identification] Platform SDK v{sdk} running on TenantID {tenant} ({version}, build {build}) with "
      "DeviceID {device} for AccountID {account}",
      {PlatformVersion, TenantId(), GameVersion, GameBuildNumber, DeviceId(), Player.AccountId});
}

void PlatformIdentification::UpdatePlayer(const PlayerAccount& account) {
  const bool isStored = Player.AccountId == account.Id && Player.BannedUntil == account.BannedUntil &&
                        Player.BanReason == account.BanReason;
  Player.AccountId = account.Id;
  Player.AuthenticationToken = account.SecurityToken;
  Player.BannedUntil = account.BannedUntil;
  Player.BanReason = account.BanReason;
  logging::Information("[Identification] Player's AccountID is now {account}", {Player.AccountId});
  PlayerUpdated(Player);
  if (isStored) return;  // a slow service may answer during a match, which shouldn't wait for the disk
  _playerStorage.Save(Player);
  Save();
}

bool PlatformIdentification::Load() {
  try {
    const auto stored = _file.Read<StoredIdentification>();
    if (!stored) {
      logging::Information("[Identification] No data found on storage. Generating new identification data.");
      return false;
    }
    CurrentInstall = stored->currentInstall;
    FirstInstall = stored->firstInstall;
    SessionCount = stored->sessionCount;
    PreviousSessionStartDate = core::DateTime::FromUnixSeconds(stored->lastSessionStartTimestamp);
    return true;
  } catch (const std::exception& error) {
    logging::Error(error, "[Identification] Failed to load stored data. Generating new identification data.");
    return false;
  }
}

void PlatformIdentification::Generate() {
  const std::string id =
      _device.deviceId.empty() ? foundation::GuidGenerator().GenerateId() : _device.deviceId;
  CurrentInstall = {
      Player, PlatformVersion, GameVersion, GameBuildNumber, id, _dates->NowUnixTimeInSeconds()};
  CurrentInstall.Player.AuthenticationToken.clear();
  FirstInstall = CurrentInstall;
  SessionCount = 0;
}

// Ids that an older version of the game left on the device stay valid.
void PlatformIdentification::AdoptLegacyInstalls() {
  if (!_device.legacyFirstInstallId.empty() && _device.legacyFirstInstallTimestamp > 0) {
    FirstInstall.GameInstallId = _device.legacyFirstInstallId;
    FirstInstall.GameInstallTimestamp = _device.legacyFirstInstallTimestamp;
  }
  if (!_device.legacyInstallId.empty()) CurrentInstall.GameInstallId = _device.legacyInstallId;
}

void PlatformIdentification::Verify() const {
  for (const auto& [name, value] : {std::pair("Player", &Player.AccountId),
                                    {"DeviceId", &DeviceId()},
                                    {"BundleId", &BundleId},
                                    {"ProjectId", &ProjectId}})
    if (value->empty()) logging::Error("[Identification] Data verification failed: {name} is empty", {name});
}

void PlatformIdentification::Save() const {
  try {
    std::filesystem::create_directories(_folder);
    _file.Write(StoredIdentification{Player, CurrentInstall, FirstInstall, SessionCount,
                                     CurrentSessionStartDate.UnixSeconds()});
  } catch (const std::exception& error) {
    logging::Warning(
        "[Identification] Identification will run in memory-only mode. No data will be stored. {error}",
        {error.what()});
  }
}

}  // namespace platform
