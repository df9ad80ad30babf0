#pragma once

#include "net/metagame/metagame_async_client.h"
#include "net/metagame/metagame_client_queue.h"
#include "ui/framework/client_services.h"

namespace ui {

// Lets the requests of a session wait, as on a slow line. Clients of the back end that were made before it
// don't use it.
class SlowLine {
 public:
  explicit SlowLine(ClientServices& services)
      : _lanes(core::Make<net::MetagameClientQueue>(services.MetagameClient)) {
    services.ClientQueue =
        net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(services.MetagameClient, _lanes);
    _lanes->PauseRequests();
  }
  ~SlowLine() { _lanes->Dispose(); }
  void Answer() const { _lanes->ResumeRequests(); }  // from now on, the line is fast

 private:
  const std::shared_ptr<net::MetagameClientQueue> _lanes;
};

}  // namespace ui
