#include "net/latency_monitor.h"

namespace net {

LatencyMonitor::~LatencyMonitor() {
  if (_running) _running->Stop();
}

void LatencyMonitor::StartMonitoring(std::function<int32_t()> getLatency, float period,
                                     std::function<void(const Samples&)> onComplete) {
  if (_running) _running->Stop();
  _completeCallback = std::move(onComplete);
  _running = core::Start(Monitor(std::move(getLatency), period / 1000));
}

void LatencyMonitor::StopMonitoring() {
  if (!_running) return;
  _running->Stop();
  if (const auto complete = std::exchange(_completeCallback, nullptr)) complete(_samplePoints);
}

core::Routine LatencyMonitor::Monitor(std::function<int32_t()> getLatency, double seconds) {
  while (true) {
    _samplePoints.push_back(static_cast<int16_t>(getLatency()));
    co_await core::RealSeconds(seconds);
  }
}

}  // namespace net
