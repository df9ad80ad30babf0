#include "liveops/liveops_sdk_wrapper.h"

namespace liveops {

core::Task<bool> LiveopsSDKWrapper::Initialize(core::CancelToken token) {
  std::vector<core::Task<bool>> started;
  for (const auto& module : _modules) started.push_back(module->Initialize(_options, token));
  const std::vector<bool> areUsable = co_await core::WhenAll(std::move(started));
  co_return std::ranges::all_of(areUsable, std::identity());
}

}  // namespace liveops
