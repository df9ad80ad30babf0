#include "metagame/events/wheel_cache.h"

#include "configuration/runtime_configuration.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

core::Task<> MetagameWheelCache::UpdateWheelsAsync(core::CancelToken token) {
  const auto module = _wheelModule;
  if (!module || !_configuration->IsWheelEnabled()) co_return;
  try {
    co_await module->GetWheels(token);
    _isWheelStateSynced = true;
  } catch (const core::Cancelled&) {  // whoever asked has gone, or can't wait
  } catch (const core::Error& error) {
    platform::ObservabilityToolsWrapper::RecordException(error);
  }
}

}  // namespace metagame
