#pragma once

#include "engine/core/error.h"

namespace protos::cluster {
class Request;
class Response;
}  // namespace protos::cluster

namespace cluster {

using protos::cluster::Request;
using protos::cluster::Response;

// Carries calls between the cluster's servers. Everything here happens on threads of its own.
class IRpcTransport {
 public:
  // Answers a call. To be called exactly once, from any thread, as long as the transport lives.
  using Reply = std::function<void(const Response&)>;
  using Handler = std::function<void(const Request&, Reply)>;

  virtual ~IRpcTransport() = default;
  virtual std::string Address() const = 0;  // where other servers send their calls

  // Blocks until the answer has arrived. Failures are answers with an error, too.
  virtual Response Call(const std::string& address, const Request& request) = 0;
  virtual void Stop() = 0;  // ends calls that wait
};

}  // namespace cluster
