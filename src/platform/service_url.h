#pragma once

#include "engine/core/environment.h"

namespace platform {

// Returns the URL of the platform's web service on this host.
inline std::string ServiceUrl(const std::string& host) {
  core::Environment::Address address = core::Environment::At("platform");
  address.host = host;
  return address.Url();
}

}  // namespace platform
