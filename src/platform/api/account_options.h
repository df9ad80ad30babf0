#pragma once

#include "engine/core/task.h"
#include "platform/api/result.h"

namespace platform {

struct FacebookOptions {
  std::function<void()> InitializationHandler;
  std::vector<std::string> LoginPermissions;
};

// Options of a login provider that can be linked to the account automatically.
struct AutoAssociationOptions {
  bool EnableAutoAssociation = false;
  std::function<void(const Result<>&)> OnAutoAssociationCompleted;
};
struct GooglePlayGamesOptions : AutoAssociationOptions {};
struct GameCenterOptions : AutoAssociationOptions {};

// Asks the player for their e-mail address at a provider. Ends with nullopt if the player cancels.
using AskForEmail = std::function<core::Task<std::optional<std::string>>(const std::string& providerName)>;

struct PlatformAccountManagerOptions {
  std::function<void()> FacebookInitializationHandler;  // for FacebookOptions without InitializationHandler
  std::optional<platform::FacebookOptions> FacebookOptions;
  std::optional<platform::GameCenterOptions> GameCenterOptions;
  std::optional<platform::GooglePlayGamesOptions> GooglePlayGamesOptions;
  platform::AskForEmail AskForEmail;  // null: nobody can log in with an address alone
  bool DisableAutomaticAuthentication = false;
};

}  // namespace platform
