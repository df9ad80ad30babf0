#pragma once

#include "liveops/liveops_analytics.h"

namespace liveops {

// The services of the live operations, as far as operators have switched them on.
class LiveopsSDKWrapper final : public core::Object {
 public:
  explicit LiveopsSDKWrapper(LiveopsOptions options,
                             std::shared_ptr<ILiveopsModule> wheels = nullptr);  // null: none

  core::Task<bool> Initialize(core::CancelToken token);  // true: all of them can be used

 private:
  LiveopsOptions _options;
  const AnalyticsWrapper _analytics;
  std::vector<std::shared_ptr<ILiveopsModule>> _modules;
};

}  // namespace liveops
