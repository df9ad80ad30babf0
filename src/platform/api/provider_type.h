#pragma once

#include "engine/core/enumeration.h"

namespace platform {

// The login providers, which identify players.
ENUM(ProviderType, int32_t, GameCenter, GooglePlayGames, Facebook, SignInWithApple, DeviceId,
     SignInWithGoogle, Dummy = 99, Test)

struct ProviderTypes {
  // Parses a display or canonical name in any letter case, or a number. Accepts unknown numbers, because
  // newer services may know more providers than this program.
  static std::optional<ProviderType> From(std::string_view text);
  static std::string ToDisplayString(ProviderType type);    // "SignInWithApple"
  static std::string ToCanonicalString(ProviderType type);  // "appleid", as in the account service
};

}  // namespace platform
