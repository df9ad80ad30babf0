#pragma once

#include "engine/core/routine.h"
#include "match/netcode/messages/i_latency_monitor.h"

namespace net {

// Samples a connection's round trips. Each run adds to the samples of the earlier ones.
class LatencyMonitor final : public match::ILatencyMonitor {
 public:
  ~LatencyMonitor() override;

  int16_t CurrentLatency() const override {
    return _samplePoints.empty() ? int16_t{0} : _samplePoints.back();
  }
  void StartMonitoring(std::function<int32_t()> getLatency, float period,
                       std::function<void(const Samples&)> onComplete) override;
  void StopMonitoring() override;

 private:
  core::Routine Monitor(std::function<int32_t()> getLatency, double seconds);

  Samples _samplePoints;
  std::function<void(const Samples&)> _completeCallback;
  core::Ref<core::RunningRoutine> _running;
};

}  // namespace net
