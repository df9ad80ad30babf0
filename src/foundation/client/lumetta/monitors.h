#pragma once

#include "engine/core/event.h"

namespace foundation {

inline constexpr double kNotMeasured = std::numeric_limits<double>::quiet_NaN();

// Where the last frame's time went, in seconds.
class SegmentedFrameTimer {
 public:
  SegmentedFrameTimer();
  SegmentedFrameTimer(const SegmentedFrameTimer&) = delete;

  double LastUpdateInterval = kNotMeasured, LastRenderInterval = kNotMeasured,
         LastOtherInterval = kNotMeasured;
  double LastTotalCPUInterval = kNotMeasured;        // the three above together
  double LastFrameRoundtripInterval = kNotMeasured;  // including the wait for the next frame

 private:
  double _start, _input = 0, _beginRender = 0, _endRender = 0;  // the last three count from `_start`
  std::vector<core::Connection> _steps;
};

// Measures the share of frames that take longer than the threshold.
class SlowSessionMonitor {
 public:
  SlowSessionMonitor(const SegmentedFrameTimer& timer, float threshold)
      : _timer(timer), _threshold(threshold) {}
  void Update();
  float GetSlowSessionPercentile() const { return float(_slow) / float(_counted); }

 private:
  const SegmentedFrameTimer& _timer;
  const float _threshold;
  int32_t _counted = 0, _slow = 0;
};

// Says when costly readings are due: at most every five seconds.
class SampleTimer {
 public:
  explicit SampleTimer(float interval) : _interval(std::max(5.f, interval)) {}
  bool IsDue();

 private:
  const float _interval;
  double _next = 0;
};

// The memory of this process in bytes, including what is swapped out.
class NativeMemoryMonitor {
 public:
  explicit NativeMemoryMonitor(float interval) : _timer(interval) {}
  void Update();
  float LatestReading = 0;

  static float Read(std::istream& status);  // parses /proc/self/status; NaN if it has no sizes

 private:
  SampleTimer _timer;
};

// A phone's readings of its battery, its temperature and how scarce memory is.
class PhoneMonitor {
 public:
  enum Metric : uint8_t {
    BatteryTemperature,  // °C
    ThermalStatus,       // 0: cool, 1: warm, 2: hot
    MemoryLowEvents,     // the four kinds of events count from the system's start
    MemoryModerateEvents,
    MemoryCriticalEvents,
    MemoryBackgroundEvents,
    BatteryLevel,   // 0 to 1
    BatteryStatus,  // 0: discharging, -1: unknown, 1: charging or full
    LowPowerMode,   // 0 or 1
  };
  explicit PhoneMonitor(float interval, std::filesystem::path system = "/sys");
  void Update();
  float Get(Metric metric) const { return _metrics[metric]; }  // NaN if the device can't say

 private:
  const std::filesystem::path _system;
  SampleTimer _timer;
  std::array<float, LowPowerMode + 1> _metrics;
};

}  // namespace foundation
