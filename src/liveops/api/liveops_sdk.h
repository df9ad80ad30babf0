#pragma once

#include "engine/core/task.h"

namespace net {
class IMetagameClient;
}
namespace platform {
class IAnalytics;
}

namespace liveops {

class QueueModule;
class TriggeringModule;

// What the live operations need to serve a player.
struct LiveopsOptions {
  bool IsEnabled = true;
  std::shared_ptr<net::IMetagameClient> Client;
  std::shared_ptr<platform::IAnalytics> Analytics;
  std::string PlayerId;
  std::function<std::string()> AccessToken;  // may change with each login
  int32_t GameId = 0;
  std::string Address, ApiToken;                               // of their service
  std::optional<std::vector<std::string>> AnalyticsWhiteList;  // events to report; nullopt: the default ones

  // Shared by all modules, set by the LiveopsSDKWrapper.
  std::shared_ptr<QueueModule> Queue;
  std::shared_ptr<TriggeringModule> Triggering;
};

// One of the services of the live operations. Cancelling a task's token cancels the task.
class ILiveopsModule {
 public:
  virtual ~ILiveopsModule() = default;
  virtual std::string ModuleName() const = 0;  // in analytics
  virtual core::Task<bool> Initialize(const LiveopsOptions& options,
                                      core::CancelToken token) = 0;  // false if the module can't be used
};

}  // namespace liveops
