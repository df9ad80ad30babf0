#pragma once

namespace device {

// Hands an address to the browser, or to whichever program the system has for it.
class IAddressOpener {
 public:
  virtual ~IAddressOpener() = default;
  virtual bool Open(const std::string& address) = 0;  // false when it is no address or nothing opens it
};

std::shared_ptr<IAddressOpener> MakeAddressOpener(std::string program = "xdg-open");

}  // namespace device
