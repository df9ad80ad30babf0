#pragma once

#include <netdb.h>

#include <future>

namespace net {

using Addresses = std::shared_ptr<addrinfo>;

// Looks up a host's addresses for TCP. Fails with a core::InvalidOperation if the host is unknown. A lookup
// can't be cancelled: to stop waiting, drop the future.
std::future<Addresses> LookUp(const std::string& host, uint16_t port);

}  // namespace net
