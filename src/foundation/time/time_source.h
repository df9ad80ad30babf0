#pragma once

#include "engine/core/date_time.h"
#include "engine/core/environment.h"

namespace foundation {

// Gets the time from the network.
class ITimeSource {
 public:
  virtual ~ITimeSource() = default;
  virtual void Sync() = 0;                                       // asks again, and forgets the last answer
  virtual std::optional<core::DateTime> ServerTime() const = 0;  // the time now; nullopt before an answer
};

// Asks time servers by SNTP, the next one with each Sync. If a server doesn't answer, there is no time until
// the next Sync.
std::shared_ptr<ITimeSource> MakeNtpClock(std::vector<core::Environment::Address> servers);

// Asks a web server, which answers with the Unix time.
std::shared_ptr<ITimeSource> MakeHttpClock(std::string url);

}  // namespace foundation
