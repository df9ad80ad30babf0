#pragma once

#include "configuration/runtime_configuration.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"
#include "platform/api/account_errors.h"
#include "platform/api/provider_type.h"
#include "platform/login/login_provider.h"

namespace platform {
class AppleIdUser;
class Facebook;
struct FacebookPerson;
class IGameCenter;
class IOrvanePlatform;
class IPlayGames;
class PlatformAccountManager;
}  // namespace platform

namespace metagame {

// A game account that is linked to a player at a login provider.
struct PlayerRecoveryInfo {
  std::string PublicId, AccessToken, Name;
  int32_t Trophies = 0;
};

struct SyncLogin {
  bool IsLogged = false, IsCancelled = false;  // IsCancelled: the player cancelled the login
  std::string Error;                           // set if the login failed
};

// A login provider whose users can link their game accounts. Errors are codes. A code that contains "400"
// means that no account is linked.
class IMetagameSyncProvider : public core::Object {
 public:
  template <class T>
  using Answer = core::Task<platform::AccountResult<T, std::string>>;

  struct Traits {
    MetagameSyncProviderType Type;
    platform::ProviderType Platform;
    const char* Name;             // text key
    const char* Route;            // its name in the back end's routes
    const char* CredentialError;  // the code for a failed login
    bool CanLogin = true, CanLogout = true;
    bool IsFriendProvider = false;       // players have friends there
    bool HasSystemButton = false;        // the settings show the provider's own button
    bool LogoutOnLookupFailure = false;  // log out users without a linked account
  };

  struct Services {
    std::shared_ptr<net::IMetagameClient> Client;  // stays connected while players log in elsewhere
    std::shared_ptr<net::IMetagameClientQueue> Queue;
    std::shared_ptr<platform::IOrvanePlatform> Platform;  // null if players can't log in
    std::shared_ptr<MetagamePlayerCache> PlayerCache;     // null before there is a player
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  };

  IMetagameSyncProvider(const Traits& traits, Services services)
      : Is(traits), _services(std::move(services)) {}

  const Traits Is;

  virtual void Initialize() {}
  virtual bool IsEnabled() const;  // whether the player can log in there from this device
  virtual bool IsLogged() const = 0;
  virtual std::string GetLoggedId() const = 0;  // empty if not logged in
  virtual std::string GetUserName() const { return {}; }
  virtual void Logout() {}
  virtual core::Task<std::string> GetAccessToken();  // proves who is logged in; empty if nobody is

  core::Task<SyncLogin> Login();  // the provider may show screens of its own
  // Returns the accounts that belong to the player: one, or two from which the player chooses. Cancelled if
  // another look-up is still running.
  Answer<std::vector<PlayerRecoveryInfo>> GetPlayer();
  Answer<json::Value> SyncPlayer(bool requestPrize);  // links the current account; may return a gift

 protected:
  using Credential = platform::AccountResult<platform::PlayerInfoFromProvider, std::string>;

  platform::PlatformAccountManager* Account() const;  // may be null
  virtual core::Task<SyncLogin> LogIn();
  core::Task<std::string> RequestToken();  // like GetAccessToken, but logs in first
  virtual core::Task<Credential> RequestCredential();
  virtual json::Value ProofForLookup(const platform::PlayerInfoFromProvider& player) const;

  const Services _services;

 private:
  const std::shared_ptr<bool> _isLookingUp = std::make_shared<bool>(false);
};

class MetagameSyncFacebookProvider final : public IMetagameSyncProvider {
 public:
  explicit MetagameSyncFacebookProvider(Services services);

  bool IsLogged() const override;
  std::string GetLoggedId() const override;
  std::string GetUserName() const override;
  void Logout() override;

  core::Task<std::optional<std::vector<platform::FacebookPerson>>> LoadFriends() const;  // see IFacebookSdk
};

class MetagameSyncGooglePlayProvider final : public IMetagameSyncProvider {
 public:
  explicit MetagameSyncGooglePlayProvider(Services services);

  static inline core::Event<> LoginSucceeded;  // also raised if the player was signed in from the start

  void Initialize() override;
  bool IsLogged() const override;
  std::string GetLoggedId() const override;
  std::string GetUserName() const override;
  core::Task<std::string> GetAccessToken() override;
  core::Task<SyncLogin> LoginSilently();  // without asking the player

 private:
  core::Task<SyncLogin> LogIn() override { return LogIn(false); }
  core::Task<SyncLogin> LogIn(bool isSilent);
  core::Task<Credential> RequestCredential() override;
  platform::IPlayGames* PlayGames() const;  // may be null
};

// Operators can switch this provider on and off. A player who signed in once stays known here as long as the
// account is linked.
class MetagameSyncGoogleSignInProvider final : public IMetagameSyncProvider {
 public:
  explicit MetagameSyncGoogleSignInProvider(Services services);

  bool IsEnabled() const override;
  bool IsLogged() const override;
  std::string GetLoggedId() const override;
  void Logout() override;
  core::Task<std::string> GetAccessToken() override { return RequestToken(); }

 private:
  core::Task<Credential> RequestCredential() override;
};

// The two providers below are complete, but switched off with `CanLogin`, as their users have other devices.
class MetagameSyncGameCenterProvider final : public IMetagameSyncProvider {
 public:
  explicit MetagameSyncGameCenterProvider(Services services);

  static inline core::Event<> LoginSucceeded;  // also raised if the player was signed in from the start

  void Initialize() override { LoginSilently().Forget(); }
  core::Task<> LoginSilently();
  bool IsLogged() const override;
  std::string GetLoggedId() const override;
  std::string GetUserName() const override;

 private:
  core::Task<SyncLogin> LogIn() override;
  core::Task<Credential> RequestCredential() override;
  json::Value ProofForLookup(const platform::PlayerInfoFromProvider& player) const override;
  platform::IGameCenter* GameCenter() const;  // may be null
};

class MetagameSyncAppleIdProvider final : public IMetagameSyncProvider {
 public:
  explicit MetagameSyncAppleIdProvider(Services services);

  void Initialize() override;  // takes the id of the linked account and checks whether Apple still accepts it
  bool IsLogged() const override;
  std::string GetLoggedId() const override;
  std::string GetUserName() const override;
  core::Task<std::string> GetAccessToken() override;

 private:
  core::Task<Credential> RequestCredential() override;
  platform::AppleIdUser* User() const;  // may be null
};

}  // namespace metagame
