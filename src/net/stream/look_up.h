#pragma once

#include <netdb.h>

#include <future>

namespace net {

using Addresses = std::shared_ptr<addrinfo>;

// Where a host is reached over TCP; a core::InvalidOperation when nobody knows. A lookup can't be broken off:
// who no longer wants to wait leaves it alone.
std::future<Addresses> LookUp(const std::string& host, uint16_t port);

}  // namespace net
