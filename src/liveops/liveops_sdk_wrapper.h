#pragma once

#include "liveops/api/wheels.h"
#include "liveops/liveops_analytics.h"

namespace liveops {

// The services of the live operations that operators have switched on, if the game has what they need.
class LiveopsSDKWrapper final : public core::Object {
 public:
  explicit LiveopsSDKWrapper(LiveopsOptions options,
                             std::shared_ptr<IWheelModule> wheels = nullptr);  // null: none

  core::Task<bool> Initialize(core::CancelToken token);  // true: all of them can be used
  const std::shared_ptr<IWheelModule>& WheelModule() const { return _wheels; }  // null if there are no wheels

 private:
  LiveopsOptions _options;
  const AnalyticsWrapper _analytics;
  std::vector<std::shared_ptr<ILiveopsModule>> _modules;
  std::shared_ptr<IWheelModule> _wheels;
};

}  // namespace liveops
