#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "engine/core/task.h"
#include "platform/api/account_errors.h"

// What the platform uses of Google's libraries on the device. They may answer on any thread.
namespace platform {

ENUM(PlayGamesSignInStatus, int32_t, Success, InternalError, Canceled)
ENUM(PlayGamesAuthScope, int32_t, EMAIL, PROFILE, OPEN_ID)

struct PlayGamesAchievement {
  std::string Id;
  double PercentComplete = 0;
  bool IsCompleted = false;
};

class IPlayGames {
 public:
  virtual ~IPlayGames() = default;
  virtual bool IsAvailable() const = 0;                          // false: nobody can sign in on this device
  virtual core::Task<PlayGamesSignInStatus> Authenticate() = 0;  // without asking the player
  virtual core::Task<PlayGamesSignInStatus> ManuallyAuthenticate() = 0;
  virtual bool IsAuthenticated() const = 0;
  virtual std::string UserId() const = 0;  // empty if nobody is signed in
  virtual std::string UserName() const = 0;
  // Returns a code that the authentication service exchanges, once, for the player's tokens. Empty if
  // refused.
  virtual core::Task<std::string> RequestServerSideAccess(const std::vector<PlayGamesAuthScope>& scopes) = 0;

  virtual core::Task<std::vector<PlayGamesAchievement>> LoadAchievements() = 0;
  virtual core::Task<bool> UnlockAchievement(const std::string& id) = 0;  // whether that was accepted
  // Sets the progress of an achievement with several steps. It never goes back.
  virtual core::Task<bool> SetStepsAtLeast(const std::string& id, int32_t steps, int32_t allSteps) = 0;
  virtual void RecordEvent(const std::string& name, const json::Value& properties) = 0;  // sent later
};

struct GoogleAccount {
  std::string GoogleId, IdToken;  // IdToken is a JWT
};

class IGoogleSignIn {
 public:
  virtual ~IGoogleSignIn() = default;
  virtual bool Initialize() = 0;  // false if nobody can sign in on this device
  virtual core::Task<AccountResult<GoogleAccount, std::string>> SignIn() = 0;
  virtual core::Task<std::optional<std::string>> SignOut() = 0;  // an error, if any
  virtual bool IsSignedIn() const = 0;
  virtual std::string AccessToken() const = 0;  // empty if nobody is signed in
};

// These return stand-ins that know the accounts in device-accounts.json.
std::shared_ptr<IPlayGames> MakePlayGames();
std::shared_ptr<IGoogleSignIn> MakeGoogleSignIn();

}  // namespace platform
