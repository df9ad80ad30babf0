#pragma once

#include "engine/core/date_time.h"
#include "engine/core/task.h"
#include "foundation/metrics/facebook_analytics.h"

namespace platform {

enum class FacebookLoginTracking : int32_t { ENABLED, LIMITED };

struct FacebookAccessToken {
  std::string TokenString;  // a credential
  core::DateTime ExpirationTime;
  std::vector<std::string> Permissions;
  std::string UserId;
  std::optional<core::DateTime> LastRefresh;
  std::string GraphDomain;
};

struct FacebookAuthenticationToken {
  std::string TokenString, Nonce;
};

struct FacebookProfile {
  std::string UserID, FirstName, MiddleName, LastName, Name, Email, ImageURL, LinkURL;
  std::vector<std::string> FriendIDs;
  std::optional<core::DateTime> Birthday;
  std::string AgeRange, Hometown, Location, Gender;
};

struct FacebookPerson {
  std::string Id, Name;
  bool IsFriend = false;  // false for the player themselves
};

struct FacebookLoginResult {
  std::optional<FacebookAccessToken> AccessToken;
  std::optional<FacebookAuthenticationToken> AuthenticationToken;
  std::string RawResult;
  bool Cancelled = false;
  std::string Error;
};

// What the platform uses of the outside SDK. Main thread.
class IFacebookSdk : public foundation::IFacebookEvents {
 public:
  using OnLogin = std::function<void(const FacebookLoginResult&)>;  // may be null

  virtual void Init(std::function<void()> onInitComplete,
                    std::function<void(bool isGameShown)> onHideGame) = 0;
  virtual bool IsAvailable() const = 0;                  // false: nobody can log in on this device
  virtual std::optional<std::string> AppId() const = 0;  // nullopt if it is missing or invalid

  virtual void LoginWithTrackingPreference(FacebookLoginTracking tracking,
                                           const std::vector<std::string>& permissions, OnLogin onLogin) = 0;
  virtual void LogInWithReadPermissions(const std::vector<std::string>& permissions, OnLogin onLogin) = 0;
  virtual void LogOut() = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::optional<FacebookAccessToken> CurrentAccessToken() const = 0;
  virtual std::optional<FacebookAuthenticationToken> CurrentAuthenticationToken() const = 0;
  virtual std::optional<FacebookProfile> CurrentProfile() const = 0;
  // Returns the player who is logged in, followed by their friends. nullopt after an error.
  virtual core::Task<std::optional<std::vector<FacebookPerson>>> LoadFriends() = 0;
};

// Returns a stand-in that knows the account in device-accounts.json and ignores events.
std::shared_ptr<IFacebookSdk> MakeFacebookSdk();

}  // namespace platform
