#pragma once

#include "cluster/child_process.h"

namespace app {

// All that matches over the network need, on this machine: the back end with its brokers and a match server.
// Where somebody has them running already, these serve here too, so two clients can meet.
class OnlineServices {
 public:
  OnlineServices();

 private:
  cluster::ChildProcess _backend, _server;
};

}  // namespace app
