#pragma once

#include "engine/core/task.h"

namespace net {
class IMetagameClient;
}

namespace liveops {

// Whom the live operations serve.
struct LiveopsOptions {
  std::shared_ptr<net::IMetagameClient> Client;
  std::string PlayerId;
  int32_t GameId = 0;
};

// One of the services of the live operations. Its tasks end as cancelled as soon as their token is.
class ILiveopsModule {
 public:
  virtual ~ILiveopsModule() = default;
  virtual core::Task<bool> Initialize(const LiveopsOptions& options,
                                      core::CancelToken token) = 0;  // false: no use
};

}  // namespace liveops
