#pragma once

#include "configuration/runtime_configuration.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/request_lanes.h"
#include "platform/api/account_errors.h"
#include "platform/api/provider_type.h"
#include "platform/login/login_provider.h"

namespace platform {
class Facebook;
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
  bool IsLogged = false, IsCancelled = false;  // by the player
  std::string Error;                           // otherwise
};

// A login provider, as far as game accounts are linked to its players. Errors are codes: one with "400" says
// that no account is linked.
class IMetagameSyncProvider : public core::Object {
 public:
  template <class T>
  using Answer = core::Task<platform::AccountResult<T, std::string>>;

  struct Traits {
    MetagameSyncProviderType Type;
    platform::ProviderType Platform;
    const char* Name;             // its text's key
    const char* Route;            // how the back end's routes name it
    const char* CredentialError;  // the code for a player who didn't prove who he is
    bool CanLogin = true, CanLogout = true;
    bool IsFriendProvider = false;       // players have friends there
    bool HasSystemButton = false;        // its own look in the settings
    bool LogoutOnLookupFailure = false;  // of players whom no account is linked to
  };

  struct Services {
    std::shared_ptr<net::IMetagameClient> Client;  // stays connected while players log in elsewhere
    std::shared_ptr<net::IMetagameClientQueue> Queue;
    std::shared_ptr<platform::IOrvanePlatform> Platform;  // may be null: nobody can log in
    std::shared_ptr<MetagamePlayerCache> PlayerCache;     // null before there is a player
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  };

  IMetagameSyncProvider(const Traits& traits, Services services)
      : Is(traits), _services(std::move(services)) {}

  const Traits Is;

  virtual void Initialize() {}
  virtual bool IsEnabled() const;  // false: the player can't log in there from this device
  virtual bool IsLogged() const = 0;
  virtual std::string GetLoggedId() const = 0;  // empty while he isn't
  virtual std::string GetUserName() const { return {}; }
  virtual void Logout() {}
  virtual core::Task<std::string> GetAccessToken();  // proves who is logged in; empty: nobody is

  core::Task<SyncLogin> Login();  // the provider may show screens of its own
  // The accounts that belong to the player: one, or two of which he chooses one. While one look-up is on its way
  // another is cancelled.
  Answer<std::vector<PlayerRecoveryInfo>> GetPlayer();
  Answer<json::Value> SyncPlayer(bool requestPrize);  // links his account, and ends with what it has brought

 protected:
  using Credential = platform::AccountResult<platform::PlayerInfoFromProvider, std::string>;

  platform::PlatformAccountManager* Account() const;  // may be null
  virtual core::Task<SyncLogin> LogIn();
  virtual core::Task<Credential> RequestCredential();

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

  std::vector<std::string> FriendIds() const;
};

class MetagameSyncGooglePlayProvider final : public IMetagameSyncProvider {
 public:
  explicit MetagameSyncGooglePlayProvider(Services services);

  static inline core::Event<> LoginSucceeded;  // also when he was signed in from the start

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

// Operators switch it. Who signed in once stays known here, while his account is linked.
class MetagameSyncGoogleSignInProvider final : public IMetagameSyncProvider {
 public:
  explicit MetagameSyncGoogleSignInProvider(Services services);

  bool IsEnabled() const override;
  bool IsLogged() const override;
  std::string GetLoggedId() const override;
  void Logout() override;

 private:
  core::Task<Credential> RequestCredential() override;
};

// One that this device doesn't have.
class MetagameSyncAbsentProvider final : public IMetagameSyncProvider {
 public:
  using IMetagameSyncProvider::IMetagameSyncProvider;
  static const Traits GameCenter, AppleId;

  bool IsLogged() const override { return false; }
  std::string GetLoggedId() const override { return {}; }

 private:
  core::Task<Credential> RequestCredential() override;
};

}  // namespace metagame
