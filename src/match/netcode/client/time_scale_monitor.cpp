#include "match/netcode/client/time_scale_monitor.h"

#include "engine/core/time.h"
#include "match/netcode/client/gameplay_analytics.h"

namespace match {

void TimeScaleMonitor::Initialize(float expectedTimeScale, std::shared_ptr<IGameplayAnalytics> analytics) {
  _expectedTimeScale = _minTimeScale = _maxTimeScale = expectedTimeScale;
  _analytics = std::move(analytics);
}

void TimeScaleMonitor::Sample() {
  _minTimeScale = std::min(_minTimeScale, core::Time::Scale());
  _maxTimeScale = std::max(_maxTimeScale, core::Time::Scale());
}

void TimeScaleMonitor::StopMonitoring() {
  if (!_analytics) return;
  Sample();
  std::exchange(_analytics, nullptr)
      ->SetTimeScaleMonitoringResults(_expectedTimeScale, _minTimeScale, _maxTimeScale);
}

}  // namespace match
