/*
 * Runs getaddrinfo on a detached thread, so that dropping the future doesn't wait for the lookup,
 * as one from std::async would.
 */
#include "net/stream/look_up.h"

#include "engine/core/error.h"

namespace net {

std::future<Addresses> LookUp(const std::string& host, uint16_t port) {
  std::packaged_task<Addresses()> task([host, port] {
    addrinfo hints{}, *found = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    if (const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found))
      throw core::InvalidOperation(gai_strerror(error));
    // The last copy frees the whole list.
    return Addresses(found, freeaddrinfo);
  });
  auto result = task.get_future();
  std::thread(std::move(task)).detach();
  return result;
}

}  // namespace net
