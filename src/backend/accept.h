#pragma once

namespace backend {

// A connection that was accepted on one of the back end's ports. Its socket is non-blocking.
struct AcceptedConnection {
  int socket = -1;
  uint32_t address = 0;
};
std::optional<AcceptedConnection> Accept(int listener);  // nullopt if no connection is waiting

// How many files this process may have open: each connection is one.
size_t MaxOpenFiles();

}  // namespace backend
