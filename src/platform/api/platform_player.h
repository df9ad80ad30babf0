#pragma once

#include "engine/core/date_time.h"

namespace platform {

// The player as the platform knows them on this device.
struct PlatformPlayer {
  std::string Name;
  std::string AccountId;
  std::string PrivatePlayerId;
  std::string AuthenticationToken;  // a credential: kept in memory only
  core::DateTime BannedUntil;
  std::string BanReason;

  const std::string& PublicPlayerId() const { return AccountId; }

  // Compares account, token and ban. The ban's end is compared in whole seconds.
  bool IsEqualTo(const PlatformPlayer& other) const;
  std::string ToString() const;
};

}  // namespace platform
