#pragma once

#include "engine/core/date_time.h"

namespace platform {

// A player's account as the account service answers it.
struct PlayerAccount {
  std::string Id;
  std::string SecurityToken;  // a credential: never stored or logged in the clear
  core::DateTime BannedUntil;
  std::string BanReason;
};

}  // namespace platform
