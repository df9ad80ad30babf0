#pragma once

namespace backend {

// Somebody who has connected to one of the back end's ports. His socket never waits.
struct Newcomer {
  int socket = -1;
  uint32_t address = 0;
};
std::optional<Newcomer> Accept(int listener);  // none: nobody else is there

// How many files this process may have open: each connection is one.
size_t MostFiles();

}  // namespace backend
