#pragma once

#include "cluster/child_process.h"
#include "engine/core/file_lock.h"

namespace app {

// Provides what online matches need on this machine: the back end with its brokers, and a match server. Uses
// them if they run already, so that two clients can meet, and starts them otherwise. Services started here are
// only for games that share this lock. They end once no game holds it, even if the last game was killed.
class OnlineServices {
 public:
  explicit OnlineServices(core::FileLock games);
  ~OnlineServices();

 private:
  core::FileLock _games;  // held until the services have ended: a new game waits for that
  cluster::ChildProcess _backend;
};

}  // namespace app
