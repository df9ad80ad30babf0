#pragma once

#include "engine/core/enumeration.h"

namespace device {

// What leads out of the device; it says nothing about how far.
ENUM(Network, uint8_t, None, Mobile, WiFi)
Network ConnectedNetwork();

// What leads to a service of core::Environment. The device reaches itself without any network.
Network NetworkTo(std::string_view service);

}  // namespace device
