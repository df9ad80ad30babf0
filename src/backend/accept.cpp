#include "backend/accept.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/resource.h>
#include <sys/socket.h>

namespace backend {

std::vector<AcceptedConnection> Accept(int listener) {
  std::vector<AcceptedConnection> accepted;
  while (accepted.size() < 100) {
    sockaddr_in from{};
    socklen_t size = sizeof from;
    const int socket =
        accept4(listener, reinterpret_cast<sockaddr*>(&from), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (socket < 0) break;
    const int on = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    accepted.push_back({socket, from.sin_addr.s_addr});
  }
  return accepted;
}

size_t MaxOpenFiles() {
  rlimit files{};
  getrlimit(RLIMIT_NOFILE, &files);
  return files.rlim_cur;
}

}  // namespace backend
