#pragma once

#include "engine/core/event.h"
#include "platform/api/platform_environment.h"
#include "platform/api/platform_player.h"

namespace platform {

// One installation of the game on this device.
struct InstallInfo {
  PlatformPlayer Player;  // at the time of the installation
  std::string PlatformVersion, GameVersion, GameBuildNumber;
  std::string GameInstallId;
  int64_t GameInstallTimestamp = 0;  // Unix seconds

  core::DateTime GameInstallDate() const { return core::DateTime::FromUnixSeconds(GameInstallTimestamp); }
  bool operator==(const InstallInfo& other) const;
  std::string ToString() const;
};

// Who plays, and which installation of which game runs here. The identification service keeps it up to date,
// everybody else reads it, on the main thread.
class Identification : public core::Object {
 public:
  PlatformPlayer Player;
  mutable core::Event<const PlatformPlayer&> PlayerUpdated;  // mutable, so that readers can listen

  std::string ProjectId;
  PlatformEnvironment Environment = PlatformEnvironment::Production;
  std::string BundleId, PlatformVersion, GameVersion, GameBuildNumber;
  InstallInfo CurrentInstall, FirstInstall;
  int64_t SessionCount = 0;
  core::DateTime CurrentSessionStartDate, PreviousSessionStartDate;

  const std::string& GameTokenId() const { return ProjectId; }  // another name for ProjectId
  std::string TenantId() const { return ProjectId + ":" + std::string(ToLowercaseString(Environment)); }
  const std::string& DeviceId() const { return FirstInstall.GameInstallId; }
  virtual std::string AdId() const { return {}; }  // empty until the device has told it
  bool IsReinstall() const { return CurrentInstall.GameInstallId != FirstInstall.GameInstallId; }
  bool IsFirstSession() const { return SessionCount == 1; }
  std::string ToString() const;
};

}  // namespace platform
