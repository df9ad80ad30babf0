#include "liveops/liveops_sdk_wrapper.h"

#include "liveops/queue_module.h"
#include "liveops/triggering_module.h"

namespace liveops {

LiveopsSDKWrapper::LiveopsSDKWrapper(LiveopsOptions options, std::shared_ptr<ILiveopsModule> wheels)
    : _options(std::move(options)), _analytics(_options) {
  _analytics.SendEvent("liveops_sdk:builder_created_with_success");
  if (wheels) _analytics.SendEvent("liveops_sdk:wheel_module_created_with_success");
  _options.Queue = std::make_shared<QueueModule>(_options);
  _analytics.SendEvent("liveops_sdk:queue_manager_initialized_with_success");
  _options.Triggering = std::make_shared<TriggeringModule>(_options);
  _analytics.SendEvent("liveops_sdk:triggering_system_initialized_with_success");
  _modules = {_options.Queue, _options.Triggering};
  if (wheels) _modules.push_back(std::move(wheels));
  _analytics.SendEvent("liveops_sdk:sdk_created_with_success");
}

core::Task<bool> LiveopsSDKWrapper::Initialize(core::CancelToken token) {
  _analytics.SendEvent("liveops_sdk:sdk_start_initialization");
  const auto time = std::make_shared<ReportedTime>();
  std::vector<core::Task<bool>> started;
  for (const auto& module : _modules) {
    const auto modulesTime = std::make_shared<ReportedTime>();
    started.push_back(module->Initialize(_options, token));
    started.back().Then(
        [=, analytics = _analytics, name = module->ModuleName()](const core::Task<bool>& task) {
          if (task.IsCancelled() || task.HasFailed()) return;
          analytics.SendEvent("liveops_sdk:time_to_initialize_liveops_module",
                              {{"module", name}, {"time", modulesTime->ToText()}});
        });
  }
  const std::vector<bool> areUsable = co_await core::WhenAll(std::move(started));
  _analytics.SendEvent("liveops_sdk:time_to_initialize_liveops_sdk", {{"time", time->ToText()}});
  co_return std::ranges::all_of(areUsable, std::identity());
}

}  // namespace liveops
