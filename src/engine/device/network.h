#pragma once

#include "engine/core/enumeration.h"

namespace device {

// The kind of network that the device is connected to, which may not reach the internet.
ENUM(Network, uint8_t, None, Mobile, WiFi)
Network ConnectedNetwork();

// The network that leads to a service of core::Environment. WiFi if the service runs on this device.
Network NetworkTo(std::string_view service);

}  // namespace device
