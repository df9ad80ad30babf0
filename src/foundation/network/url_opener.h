/*
 * Opens addresses through an interface, so that callers don't depend on the device; the engine's
 * implementation passes the address on unchanged to the opener it shares.
 */
#pragma once

#include "engine/device/address_opener.h"

namespace foundation {

class IUrlOpener {
 public:
  virtual ~IUrlOpener() = default;
  virtual void OpenUrl(const std::string& url) = 0;
};

class EngineUrlOpener final : public IUrlOpener {
 public:
  explicit EngineUrlOpener(std::shared_ptr<device::IAddressOpener> opener) : _opener(std::move(opener)) {}
  void OpenUrl(const std::string& url) override { _opener->Open(url); }

 private:
  std::shared_ptr<device::IAddressOpener> _opener;
};

}  // namespace foundation
