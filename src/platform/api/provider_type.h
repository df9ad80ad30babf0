#pragma once

#include "engine/core/enumeration.h"

namespace platform {

// Who can tell who a player is.
ENUM(ProviderType, int32_t, GameCenter, GooglePlayGames, Facebook, SignInWithApple, DeviceId,
     SignInWithGoogle, Dummy = 99, Test)

struct ProviderTypes {
  // Either form in any letter case, or the number: newer services may know more providers than this program.
  static std::optional<ProviderType> From(std::string_view text);
  static std::string ToDisplayString(ProviderType type);    // "SignInWithApple"
  static std::string ToCanonicalString(ProviderType type);  // "appleid", as the account service has it
};

}  // namespace platform
