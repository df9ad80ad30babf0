#pragma once

#include "liveops/api/liveops_sdk.h"

namespace liveops {

// Starts those services of the live operations that operators have switched on.
class LiveopsSDKWrapper final {
 public:
  explicit LiveopsSDKWrapper(LiveopsOptions options) : _options(std::move(options)) {}

  void WithModule(std::shared_ptr<ILiveopsModule> module) { _modules.push_back(std::move(module)); }
  core::Task<bool> Initialize(core::CancelToken token);  // true: all of them can be used

 private:
  const LiveopsOptions _options;
  std::vector<std::shared_ptr<ILiveopsModule>> _modules;
};

}  // namespace liveops
