#pragma once

namespace match {

class ILatencyMonitor {
 public:
  using Samples = std::vector<int16_t>;

  virtual ~ILatencyMonitor() = default;
  virtual int16_t CurrentLatency() const = 0;
  // Samples the latency every `period` milliseconds. `onComplete` gets the samples when monitoring stops.
  virtual void StartMonitoring(std::function<int32_t()> getLatency, float period,
                               std::function<void(const Samples&)> onComplete) = 0;
  virtual void StopMonitoring() = 0;
};

}  // namespace match
