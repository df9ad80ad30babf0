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

// The prize wheels.
class IWheelModule : public ILiveopsModule {
 public:
  virtual core::Task<> GetWheels(core::CancelToken token) = 0;  // asks for the player's wheels anew
};

// Has no wheels.
class NullWheelModule final : public IWheelModule {
 public:
  core::Task<bool> Initialize(const LiveopsOptions&, core::CancelToken) override {
    return core::Task<bool>::Completed(true);
  }
  core::Task<> GetWheels(core::CancelToken) override { return core::Task<>::Completed(); }
};

}  // namespace liveops
