#pragma once

#include "engine/device/secret_store.h"

namespace foundation {

// One text among the device's protected credentials.
class KeychainItemWrapper {
 public:
  KeychainItemWrapper(std::shared_ptr<device::ISecretStore> keychain, std::string service)
      : _keychain(std::move(keychain)), _service(std::move(service)) {}

  void SetValue(std::string_view value) const { _keychain->Set(_service, value); }
  std::string GetValue() const { return _keychain->Get(_service).value_or(""); }  // empty: there is none
  void Reset() const { _keychain->Delete(_service); }

 private:
  const std::shared_ptr<device::ISecretStore> _keychain;
  const std::string _service;
};

}  // namespace foundation
