#pragma once

#include "engine/core/date_time.h"

namespace platform {

// The device and game that an account was last used with. `Fiu` is the id of the game's first installation
// there.
struct PlayerAccountData {
  std::string Fiu, BundleId, Platform, BuildNumber, DeviceType, ClientVersion, Language, OsVersion, Region;
};

// A player's account, as the authentication service answers it and as this device stores it.
struct PlayerAccount {
  std::string TenantId, Id;
  std::string SecurityToken;  // a credential: never stored or logged in the clear
  core::DateTime BannedUntil;
  std::string BanReason;
  core::DateTime LastLogin, CreatedAt, UpdatedAt;
  PlayerAccountData AccountData;
};

}  // namespace platform
