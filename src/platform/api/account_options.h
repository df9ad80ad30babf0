#pragma once

#include "platform/api/result.h"

namespace platform {

struct FacebookOptions {
  std::function<void()> InitializationHandler;
  std::vector<std::string> LoginPermissions;
};

// Of a login provider that the account may be associated with by itself.
struct AutoAssociationOptions {
  bool EnableAutoAssociation = false;
  std::function<void(const Result<>&)> OnAutoAssociationCompleted;
};
struct GooglePlayGamesOptions : AutoAssociationOptions {};
struct GameCenterOptions : AutoAssociationOptions {};

struct PlatformAccountManagerOptions {
  std::function<void()> FacebookInitializationHandler;  // for FacebookOptions without one of their own
  std::optional<platform::FacebookOptions> FacebookOptions;
  std::optional<platform::GameCenterOptions> GameCenterOptions;
  std::optional<platform::GooglePlayGamesOptions> GooglePlayGamesOptions;
  bool DisableAutomaticAuthentication = false;
};

}  // namespace platform
