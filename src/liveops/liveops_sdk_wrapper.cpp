/*
 * Checks the options, builds the modules of the live operations and starts them together. The
 * constructor stops at the first obstacle and leaves the list of modules empty, which Initialize
 * takes as failure. Otherwise the queue, the triggers and the optional wheels join the list, and
 * Initialize waits for them all. Both report their steps through the same AnalyticsWrapper.
 */
#include "liveops/liveops_sdk_wrapper.h"

#include "engine/core/log.h"
#include "liveops/queue_module.h"
#include "liveops/triggering_module.h"

namespace liveops {

namespace {

struct Obstacle {
  const char *reason = nullptr, *event = "";
};

// Returns the first obstacle only; a null reason means there is none. Analytics are checked first,
// because without them no event could tell of the others. That is also why this case has no event
// name.
Obstacle FindObstacle(const LiveopsOptions& options) {
  if (!options.Analytics) return {"You need to pass an IAnalytics valid reference."};
  if (!options.IsEnabled) return {"The liveops SDK disabled by config", "liveops_sdk:sdk_disabled_by_config"};
  if (!options.Client)
    return {"The liveops sdk needs an IMetagameClient implementation",
            "liveops_sdk:metagame_client_not_received_on_liveops_options"};
  return {};
}

}  // namespace

LiveopsSDKWrapper::LiveopsSDKWrapper(LiveopsOptions options, std::shared_ptr<IWheelModule> wheels)
    : _options(std::move(options)), _analytics(_options) {
  const auto tell = [this](const Obstacle& obstacle) {
    logging::Error("[Liveops SDK] {reason}", {obstacle.reason});
    _analytics.SendEvent(obstacle.event);
  };
  if (const Obstacle obstacle = FindObstacle(_options); obstacle.reason) {
    tell(obstacle);
    tell({"The liveops options are not valid", "liveops_sdk:try_build_without_valid_options"});
    return;
  }
  _analytics.SendEvent("liveops_sdk:builder_created_with_success");
  // Wheels without a controller are reported and left out, yet the other modules are still built.
  // WheelModule then returns null.
  if (wheels && !wheels->HasController()) {
    tell(
        {"Wheel module not initialized! You need to pass a ILiveopsWheelController instance in "
         "LiveopsWheelOptions.",
         "liveops_sdk:wheel_controller_null"});
  } else if (wheels) {
    _analytics.SendEvent("liveops_sdk:wheel_module_created_with_success");
    _wheels = std::move(wheels);
  }
  const auto neverYet = [](ActionType) { return false; };
  _options.Queue = std::make_shared<QueueModule>(_options, QueueExecutionCallback{"Rudara", neverYet});
  _analytics.SendEvent("liveops_sdk:queue_manager_initialized_with_success");
  // Comes after the queue, so that the options handed over here already contain it.
  _options.Triggering = std::make_shared<TriggeringModule>(_options);
  _analytics.SendEvent("liveops_sdk:triggering_system_initialized_with_success");
  _modules = {_options.Queue, _options.Triggering};
  if (_wheels) _modules.push_back(_wheels);
  _analytics.SendEvent("liveops_sdk:sdk_created_with_success");
}

core::Task<bool> LiveopsSDKWrapper::Initialize(core::CancelToken token) {
  if (_modules.empty()) co_return false;
  _analytics.SendEvent("liveops_sdk:sdk_start_initialization");
  const auto time = std::make_shared<ReportedTime>();
  std::vector<core::Task<bool>> started;
  for (const auto& module : _modules) {
    const auto modulesTime = std::make_shared<ReportedTime>();
    started.push_back(module->Initialize(_options, token));
    // The callback has its own copy of analytics and doesn't touch this object. A task that hasn't
    // succeeded sends no time.
    started.back().Then(
        [=, analytics = _analytics, name = module->ModuleName()](const core::Task<bool>& task) {
          if (!task.HasSucceeded()) return;
          analytics.SendEvent("liveops_sdk:time_to_initialize_liveops_module",
                              {{"module", name}, {"time", modulesTime->ToText()}});
        });
  }
  const std::vector<bool> areUsable = co_await core::WhenAll(std::move(started));
  _analytics.SendEvent("liveops_sdk:time_to_initialize_liveops_sdk", {{"time", time->ToText()}});
  // One unusable module is enough for false: true, true and false give false.
  co_return std::ranges::all_of(areUsable, std::identity());
}

}  // namespace liveops
