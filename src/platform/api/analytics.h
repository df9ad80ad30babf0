#pragma once

#include "engine/core/ordered_map.h"

namespace platform {

// Where the platform's services report what players do.
class IAnalytics {
 public:
  using Parameters = core::OrderedMap<std::string, std::string>;

  virtual ~IAnalytics() = default;
  virtual void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                         bool oneTime = false) = 0;
};

}  // namespace platform
