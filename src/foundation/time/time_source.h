#pragma once

#include "engine/core/date_time.h"
#include "engine/core/environment.h"

namespace foundation {

// Somebody on the network who knows the time.
class ITimeSource {
 public:
  virtual ~ITimeSource() = default;
  virtual void Sync() = 0;                                       // asks; what it knew is forgotten
  virtual std::optional<core::DateTime> ServerTime() const = 0;  // now, once it has answered
};

// Asks time servers by SNTP, each time the next one. Nobody answers: it stays without a time until the next
// Sync.
std::shared_ptr<ITimeSource> MakeNtpClock(std::vector<core::Environment::Address> servers);

// Asks a web server, which answers the seconds since 1970.
std::shared_ptr<ITimeSource> MakeHttpClock(std::string url);

}  // namespace foundation
