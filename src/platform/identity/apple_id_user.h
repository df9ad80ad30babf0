#pragma once

#include "engine/core/object.h"
#include "platform/identity/apple_sdks.h"

namespace device {
class ISecretStore;
}

namespace platform {

// Who is signed in with Apple. His token is kept, since the service gives it only at a login.
class AppleIdUser final : public core::Object {
 public:
  AppleIdUser(std::shared_ptr<ISignInWithApple> service, std::shared_ptr<device::ISecretStore> secrets)
      : _service(std::move(service)), _secrets(std::move(secrets)) {}

  bool IsSignedIn() const;
  const std::string& Id() const { return _id; }
  const std::string& Name() const { return _name; }
  std::string Token();  // empty: there is none

  void SetId(std::string id) { _id = std::move(id); }  // as the player's account says. CheckCredential then
  core::Task<bool> CheckCredential();                  // false: he isn't signed in any more
  // Asks him, unless what is known still holds.
  core::Task<std::optional<std::string>> Authenticate();  // an error, if any

 private:
  const std::shared_ptr<ISignInWithApple> _service;
  const std::shared_ptr<device::ISecretStore> _secrets;
  std::string _id, _name, _token;
};

}  // namespace platform
