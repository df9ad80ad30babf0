/*
 * Times the phases of each frame and samples memory and the phone's condition. SegmentedFrameTimer
 * hooks into the frame's phases and publishes intervals, from which SlowSessionMonitor counts slow
 * frames. The memory and phone monitors can be updated every frame, because SampleTimer turns away
 * calls that come too early and the last readings stand meanwhile.
 */
#include "foundation/client/lumetta/monitors.h"

#include <fstream>

#include "engine/core/frame.h"
#include "engine/core/time.h"
#include "engine/device/battery.h"

namespace foundation {

using core::Frame;
using core::Phase;
using core::Time;

SegmentedFrameTimer::SegmentedFrameTimer() : _start(Time::Real()) {
  // The steps capture `this`, so the timer has to stay at one address while `_steps` holds their
  // connections.
  const auto step = [this](Phase phase, Frame::Place::Side side, const char* name,
                           std::function<void()> run) {
    _steps.push_back(Frame::Add(phase, name, std::move(run), {side}));
  };
  const auto since = [this] { return Time::Real() - _start; };
  // The round trip is read before `_start` moves, so it spans one input phase to the next. The
  // first one counts from construction instead.
  step(Phase::Input, Frame::Place::First, "time the start", [this, since] {
    LastFrameRoundtripInterval = since();
    _start = Time::Real();
  });
  step(Phase::Dispatch, Frame::Place::First, "time the input", [this, since] { _input = since(); });
  step(Phase::Draw, Frame::Place::First, "time the updates", [this, since] { _beginRender = since(); });
  step(Phase::Draw, Frame::Place::Last, "time the drawing", [this, since] { _endRender = since(); });
  // With input at 2 ms, updates done at 7, drawing done at 12 and the end at 13, update and render
  // get 5 each and other gets 13 - 12 + 2 = 3.
  step(Phase::Destroy, Frame::Place::Last, "time the end", [this, since] {
    LastTotalCPUInterval = since();
    LastUpdateInterval = _beginRender - _input;
    LastRenderInterval = _endRender - _beginRender;
    LastOtherInterval = LastTotalCPUInterval - _endRender + _input;
  });
}

// Call it once per frame, as a second call counts the same frame again. The interval is NaN until
// the first input phase.
void SlowSessionMonitor::Update() {
  const double frame = _timer.LastFrameRoundtripInterval;
  if (!std::isfinite(frame)) return;
  ++_counted;
  if (frame > _threshold) ++_slow;
}

// A true answer uses up the turn. The next one counts from now, so a late call isn't followed by a
// burst.
bool SampleTimer::IsDue() {
  const double now = Time::UnscaledNow();
  if (now <= _next) return false;
  _next = now + _interval;
  return true;
}

void NativeMemoryMonitor::Update() {
  if (!_timer.IsDue()) return;
  std::ifstream status("/proc/self/status");
  LatestReading = Read(status);
}

// Takes the first word of each line and skips the rest. "VmRSS: 2000 kB" and "VmSwap: 48 kB" give
// 2048 * 1024 = 2097152 bytes.
float NativeMemoryMonitor::Read(std::istream& status) {
  int64_t kilobytes = 0;
  for (std::string field; status >> field; status.ignore(std::numeric_limits<std::streamsize>::max(), '\n')) {
    int64_t value = 0;
    if ((field == "VmRSS:" || field == "VmSwap:") && status >> value) kilobytes += value;
  }
  return kilobytes > 0 ? float(kilobytes) * 1024 : float(kNotMeasured);
}

PhoneMonitor::PhoneMonitor(float interval, std::filesystem::path system)
    : _system(std::move(system)), _timer(interval) {
  _metrics.fill(float(kNotMeasured));
  _metrics[BatteryLevel] = _metrics[BatteryStatus] = 1;
}

void PhoneMonitor::Update() {
  if (!_timer.IsDue()) return;
  const auto read = [this]<class T>(const char* file, T& value) {
    return bool(std::ifstream(_system / file) >> value);
  };
  const device::Battery battery = device::ReadBattery(_system);
  _metrics[BatteryLevel] = battery.level;
  _metrics[BatteryStatus] = battery.status == "Discharging" ? 0 : battery.status == "Unknown" ? -1 : 1;
  float value = 0;
  // A failed read keeps the earlier value. The file counts tenths of a degree: 315 is 31.5 °C.
  if (read("class/power_supply/BAT0/temp", value)) _metrics[BatteryTemperature] = value / 10;
  if (read("class/thermal/thermal_zone0/temp", value)) {
    constexpr float warm = 70'000, hot = 90'000;  // thousandths of a degree
    _metrics[ThermalStatus] = value < warm ? 0 : value < hot ? 1 : 2;
  }
  std::ifstream events(_system / "fs/cgroup/memory.events");
  // Names must match whole, so "oom_kill" doesn't overwrite the count of "oom".
  for (std::string name; events >> name >> value;)
    for (const auto& [known, metric] : {std::pair{"low", MemoryLowEvents},
                                        {"high", MemoryModerateEvents},
                                        {"max", MemoryCriticalEvents},
                                        {"oom", MemoryBackgroundEvents}})
      if (name == known) _metrics[metric] = value;
  std::string profile;
  if (read("firmware/acpi/platform_profile", profile))
    _metrics[LowPowerMode] = profile == "low-power" ? 1 : 0;
}

}  // namespace foundation
