#pragma once

#include "engine/core/environment.h"

namespace platform {

// The address of one of the platform's web services, by its host.
inline std::string ServiceUrl(const std::string& host) {
  return core::Environment::Address{host, core::Environment::At("platform").port}.Url();
}

}  // namespace platform
