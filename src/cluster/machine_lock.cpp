#include "cluster/machine_lock.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace cluster {

// A socket whose name begins with a zero byte needs no file, and only one socket can have the name.
MachineLock::MachineLock(const std::string& name, std::chrono::milliseconds patience)
    : _socket(socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
  sockaddr_un address{.sun_family = AF_UNIX, .sun_path = {}};
  ("rudara services: " + name).copy(address.sun_path + 1, sizeof address.sun_path - 1);
  const auto end = std::chrono::steady_clock::now() + patience;
  // Where the system allows no such sockets, each program works as if it were alone.
  while (bind(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0 &&
         errno == EADDRINUSE) {
    if (std::chrono::steady_clock::now() >= end) {
      close(std::exchange(_socket, -1));
      return;
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
}

MachineLock::~MachineLock() {
  if (_socket >= 0) close(_socket);
}

}  // namespace cluster
