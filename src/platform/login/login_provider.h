#pragma once

#include "engine/core/task.h"
#include "platform/api/account_errors.h"
#include "platform/api/provider_type.h"

namespace device {
class ISecretStore;
}

namespace platform {

// A player at a login provider. Its tokens are credentials.
struct PlayerInfoFromProvider {
  std::string Id, Token;
  // Only after a new login with Play Games, not if an earlier one was reused.
  std::optional<std::string> AccessToken;
};

// One way in which players prove who they are. Main thread.
class ILoginProvider : public core::Object {
 public:
  using LoginResult = AccountResult<PlayerInfoFromProvider, std::string>;

  explicit ILoginProvider(ProviderType type) : Type(type) {}
  const ProviderType Type;
  virtual std::string GetProviderName() const { return ProviderTypes::ToCanonicalString(Type); }

  virtual core::Task<LoginResult> Login() = 0;
  virtual bool Logout() = 0;  // true if a logout was done or begun
  virtual bool IsLogged() const = 0;
  virtual bool IsWaitingLoginResponse() const { return false; }
  virtual bool IsEnabled() const { return true; }  // whether it works on this device

  // Of the last login; empty before the first. Not every provider forgets them at the logout.
  virtual const std::string& GetUserId() const { return _player.Id; }
  virtual const std::string& GetUserToken() const { return _player.Token; }
  const std::optional<std::string>& GetUserAccessToken() const { return _player.AccessToken; }
  bool HasReusableToken() const;  // true for a JWT that hasn't expired or names no expiry

  // Whether the current account is linked to the provider. The login controller keeps it up to date.
  bool IsAssociated() const { return _isAssociated; }
  virtual void SetAssociated(bool isAssociated) { _isAssociated = isAssociated; }

 protected:
  PlayerInfoFromProvider _player;

 private:
  bool _isAssociated = false;
};

// What a provider keeps on this device for one account.
struct ProviderStorage {
  std::optional<PlayerInfoFromProvider> Load() const;
  void Save(const PlayerInfoFromProvider& player) const;
  void Delete() const;

  std::shared_ptr<device::ISecretStore> Secrets;
  std::string Name;
};

// A provider that is linked to an account, as the authentication service lists it.
struct ProviderUserInfo {
  platform::ProviderType ProviderType{};
  std::string UserId;
  bool operator==(const ProviderUserInfo&) const = default;
};

}  // namespace platform
