#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "platform/api/account_errors.h"

// What the game uses of the services on Apple's devices.
namespace platform {

class IGameCenter {
 public:
  virtual ~IGameCenter() = default;
  virtual core::Task<std::optional<std::string>> Authenticate() = 0;  // an error, if any
  virtual bool IsAuthenticated() const = 0;
  virtual std::string UserId() const = 0;  // empty if nobody is authenticated
  virtual std::string UserName() const = 0;
  // Returns a token that proves who the player is: a percent-encoded JSON object, whose "gcid" is the
  // player's id in all games. Empty if there is none.
  virtual core::Task<std::string> RequestToken() = 0;
};

struct AppleAccount {
  std::string UserId, Name, IdentityToken;
};
ENUM(AppleCredentialState, int32_t, Revoked, Authorized, NotFound)

class ISignInWithApple {
 public:
  virtual ~ISignInWithApple() = default;
  virtual core::Task<AccountResult<AppleAccount, std::string>> Login() = 0;
  virtual core::Task<AccountResult<AppleCredentialState, std::string>> GetCredentialState(
      std::string userId) = 0;
};

// These return stand-ins that know the accounts in device-accounts.json.
std::shared_ptr<IGameCenter> MakeGameCenter();
std::shared_ptr<ISignInWithApple> MakeSignInWithApple();

}  // namespace platform
