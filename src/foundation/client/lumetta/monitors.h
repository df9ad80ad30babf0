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
  double LastTotalCPUInterval = kNotMeasured;        // all of these
  double LastFrameRoundtripInterval = kNotMeasured;  // with what it waited for the next one

 private:
  double _start, _input = 0, _beginRender = 0, _endRender = 0;  // from the frame's start, but for itself
  std::vector<core::Connection> _steps;
};

// Which share of all frames took longer than the threshold.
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

// Asks for costly readings now and then, at most every five seconds.
class SampleTimer {
 public:
  explicit SampleTimer(float interval) : _interval(std::max(5.f, interval)) {}
  bool IsDue();

 private:
  const float _interval;
  double _next = 0;
};

// Of this process, also what is swapped out; in bytes.
class NativeMemoryMonitor {
 public:
  explicit NativeMemoryMonitor(float interval) : _timer(interval) {}
  void Update();
  float LatestReading = 0;

  static float Read(std::istream& status);  // like /proc/self/status. Not a number where it says nothing

 private:
  SampleTimer _timer;
};

// What a phone says of its battery and of how scarce memory is.
class PhoneMonitor {
 public:
  enum Metric : uint8_t {
    BatteryTemperature,  // °C
    ThermalStatus,       // 0: cool, 1: warm, 2: hot
    MemoryLowEvents,     // those four count from the system's start on
    MemoryModerateEvents,
    MemoryCriticalEvents,
    MemoryBackgroundEvents,
    LowPowerMode,  // 0 or 1
  };
  explicit PhoneMonitor(float interval, std::filesystem::path system = "/sys");
  void Update();
  float Get(Metric metric) const { return _metrics[metric]; }  // not a number: the device can't say

 private:
  const std::filesystem::path _system;
  SampleTimer _timer;
  std::array<float, LowPowerMode + 1> _metrics;
};

}  // namespace foundation
