/*
 * Measures durations with a steady clock, which changes to the system time don't disturb, and
 * reports them to a histogram. The timer creates the histogram once, and each Begin hands it to a
 * new Handle that observes the elapsed time on Stop. A handle that is never stopped records
 * nothing.
 */
#pragma once

#include "platform/api/i_platform_telemetry.h"

namespace platform {

// Records how long something took, in milliseconds. Does nothing without telemetry.
//
//   auto handle = _loginTimer.Begin();
//   ...
//   handle.Stop({{"result", "ok"}});
class HistogramTimer {
 public:
  using Clock = std::chrono::steady_clock;

  class Handle {
   public:
    void Stop(const Tags& tags = {}) {  // the first call counts
      if (std::exchange(_stopped, true) || !_histogram) return;
      _histogram->Observe(ElapsedMs(_start), tags);
    }

   private:
    friend class HistogramTimer;
    explicit Handle(std::shared_ptr<IHistogram> histogram) : _histogram(std::move(histogram)) {}

    std::shared_ptr<IHistogram> _histogram;
    // Set as Begin constructs the handle, so timing starts there.
    Clock::time_point _start = Clock::now();
    bool _stopped = false;
  };

  HistogramTimer() = default;
  HistogramTimer(const std::string& name, IPlatformTelemetry* telemetry,
                 const std::vector<double>& explicitBounds) {
    // Without telemetry or its metrics the histogram stays null, which Stop checks.
    if (IPlatformMetrics* const metrics = telemetry ? telemetry->Metrics() : nullptr)
      _histogram = metrics->CreateHistogram(name, "", "ms", {}, explicitBounds);
  }

  // The handle shares ownership of the histogram, so it may outlive the timer.
  Handle Begin() const { return Handle(_histogram); }
  static double ElapsedMs(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
  }

 private:
  std::shared_ptr<IHistogram> _histogram;
};

}  // namespace platform
