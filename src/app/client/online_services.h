#pragma once

#include "cluster/child_process.h"
#include "engine/core/file_lock.h"

namespace app {

// All that matches over the network need, on this machine: the back end with its brokers and a match server.
// Where somebody has them running already, these serve here too, so two clients can meet. Those that a game has begun
// end with the last game that shares the lock, and by themselves if that was killed.
class OnlineServices {
 public:
  explicit OnlineServices(core::FileLock games);
  ~OnlineServices();

 private:
  core::FileLock _games;  // until the services have ended: a game that starts meanwhile waits for it
  cluster::ChildProcess _backend;
};

}  // namespace app
