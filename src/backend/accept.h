#pragma once

namespace backend {

// A connection that was accepted on one of the back end's ports. Its socket is non-blocking.
struct AcceptedConnection {
  int socket = -1;
  uint32_t address = 0;
};
// Returns the connections that are waiting, 100 at most: strangers may dial so fast that there is always one
// more. The listener stays readable until the rest is accepted, too.
std::vector<AcceptedConnection> Accept(int listener);

// How many files this process may have open: each connection is one.
size_t MaxOpenFiles();

}  // namespace backend
