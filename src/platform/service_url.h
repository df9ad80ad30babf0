#pragma once

#include "engine/core/environment.h"

namespace platform {

// The address of one of the platform's web services, by its host.
inline std::string ServiceUrl(const std::string& host) {
  core::Environment::Address address = core::Environment::At("platform");
  address.host = host;
  return address.Url();
}

}  // namespace platform
