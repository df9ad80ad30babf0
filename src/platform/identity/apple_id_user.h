#pragma once

#include "engine/core/object.h"
#include "platform/identity/apple_sdks.h"

namespace device {
class ISecretStore;
}

namespace platform {

// The player who is signed in with Apple. Their token is stored, because the service gives it only at a
// login.
class AppleIdUser final : public core::Object {
 public:
  AppleIdUser(std::shared_ptr<ISignInWithApple> service, std::shared_ptr<device::ISecretStore> secrets)
      : _service(std::move(service)), _secrets(std::move(secrets)) {}

  bool IsSignedIn() const;
  const std::string& Id() const { return _id; }
  const std::string& Name() const { return _name; }
  std::string Token();  // empty: there is none

  void SetId(std::string id) { _id = std::move(id); }  // the user's id at Apple; call CheckCredential next
  core::Task<bool> CheckCredential();                  // false: the player isn't signed in any more
  // Asks the player to sign in, unless the known credential is still valid.
  core::Task<std::optional<std::string>> Authenticate();  // an error, if any

 private:
  const std::shared_ptr<ISignInWithApple> _service;
  const std::shared_ptr<device::ISecretStore> _secrets;
  std::string _id, _name, _token;
};

}  // namespace platform
