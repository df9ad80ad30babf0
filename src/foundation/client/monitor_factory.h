/*
 * Declares the events that monitors report and the functions that create monitors bound to them.
 * The caller implements IPerformanceAnalytics and hands it to a Create function, and the monitor's
 * results then arrive as calls to it.
 */
#pragma once

#include "foundation/client/game_monitor.h"

namespace foundation {

// The analytics events that monitors send.
class IPerformanceAnalytics {
 public:
  virtual ~IPerformanceAnalytics() = default;
  virtual void GameplayFramerate(const std::vector<float>& samples) = 0;
  virtual void FramerateHistogram(const std::string& source, int32_t min, int32_t max, int32_t bucketSize,
                                  const std::string& histogram) = 0;
  virtual void OpenViewDuration(const std::string& source, float milliseconds) = 0;
};

// Has no state, so it needs no instance. The analytics must not be null, since the callbacks call
// it unchecked.
struct MonitorFactory {
  using Analytics = std::shared_ptr<IPerformanceAnalytics>;

  // The frame rate and histogram monitors as one.
  static std::shared_ptr<IGameMonitor> CreatePerformanceMonitor(Analytics analytics);
  static std::shared_ptr<IGameMonitor> CreateFramerateMonitor(Analytics analytics);
  static std::shared_ptr<IGameMonitor> CreateHistogramMonitor(Analytics analytics);
  static std::shared_ptr<IGameMonitor> CreateOpenViewDurationMonitor(Analytics analytics);
};

}  // namespace foundation
