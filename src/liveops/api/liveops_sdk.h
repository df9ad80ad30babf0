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

// Whom the live operations serve, and with what.
struct LiveopsOptions {
  bool IsEnabled = true;
  std::shared_ptr<net::IMetagameClient> Client;
  std::shared_ptr<platform::IAnalytics> Analytics;
  std::string PlayerId;
  std::function<std::string()> AccessToken;  // each login may bring another
  int32_t GameId = 0;
  std::string Address, ApiToken;  // of their service
  std::optional<std::vector<std::string>>
      AnalyticsWhiteList;  // the events that analytics get; none: the usual ones

  // Of all modules, from the LiveopsSDKWrapper.
  std::shared_ptr<QueueModule> Queue;
  std::shared_ptr<TriggeringModule> Triggering;
};

// One of the services of the live operations. Its tasks end as cancelled as soon as their token is.
class ILiveopsModule {
 public:
  virtual ~ILiveopsModule() = default;
  virtual std::string ModuleName() const = 0;  // in analytics
  virtual core::Task<bool> Initialize(const LiveopsOptions& options,
                                      core::CancelToken token) = 0;  // false: no use
};

}  // namespace liveops
