#include "foundation/client/open_view_duration_monitor.h"

#include "engine/core/time.h"

namespace foundation {

void OpenViewDurationMonitor::Start(std::string source) {
  _source = std::move(source);
  _startedAt = core::Time::Real();
}

void OpenViewDurationMonitor::Complete() {
  if (const auto startedAt = std::exchange(_startedAt, {}))
    _resultHandler(_source, int64_t((core::Time::Real() - *startedAt) * 1000));
}

}  // namespace foundation
