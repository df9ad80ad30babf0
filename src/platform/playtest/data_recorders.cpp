#include "platform/playtest/data_recorders.h"

#include <unistd.h>

#include "engine/core/date_time.h"
#include "engine/core/json.h"
#include "engine/core/time.h"
#include "engine/input/input.h"

namespace platform {

namespace {

struct TimestampRecorder final : IDataRecorder {
  void RecordData(json::Value& frame) override {
    frame.Set("timestamp", core::DateTime::Now().UnixMilliseconds());
  }
};

class MetricsRecorder final : public IDataRecorder {
 public:
  explicit MetricsRecorder(int32_t memoryMegabytes) : _memoryMegabytes(memoryMegabytes) {}

  void StartRecording() override { _last = Read(); }

  void RecordData(json::Value& frame) override {
    const Sample now = Read();
    if (const double wall = now.wall - _last.wall; wall >= 1) {
      const double processors = std::max(1u, std::thread::hardware_concurrency());
      _cpuUsage = Percent((now.processor - _last.processor) / (wall * processors));
      _memoryUsage = Percent(_memoryMegabytes > 0 ? MemoryMegabytes() / _memoryMegabytes : 0);
      _last = now;
    }
    const float delta = core::Time::UnscaledDelta();
    frame.Set("metrics", json::Object({{"FPS", delta > 0 ? int32_t(std::nearbyint(1 / delta)) : 0},
                                       {"CPUUsage", _cpuUsage},
                                       {"MemoryUsage", _memoryUsage}}));
  }

 private:
  struct Sample {
    double wall, processor;  // seconds
  };
  static Sample Read() {
    timespec used{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &used);
    const auto wall = std::chrono::steady_clock::now().time_since_epoch();
    return {std::chrono::duration<double>(wall).count(), double(used.tv_sec) + double(used.tv_nsec) / 1e9};
  }
  static double MemoryMegabytes() {  // without memory shared with other programs
    std::ifstream file("/proc/self/statm");
    double pages = 0, resident = 0, shared = 0;
    file >> pages >> resident >> shared;
    return (resident - shared) * double(sysconf(_SC_PAGESIZE)) / (1 << 20);
  }
  static double Percent(double share) { return std::floor(std::clamp(share * 100, 0., 100.) * 100) / 100; }

  const double _memoryMegabytes;  // the device's total memory
  Sample _last{};
  double _cpuUsage = 0, _memoryUsage = 0;
};

struct TouchRecorder final : IDataRecorder {
  void RecordData(json::Value& frame) override {
    const core::Vector2 screen = input::Input::ScreenSize();
    json::Value touches = json::Array();
    for (const input::Touch& touch : input::Input::Touches())
      touches.Add(json::Object({{"NormalizedPosition", json::Object({{"x", touch.position.x / screen.x},
                                                                     {"y", touch.position.y / screen.y}})},
                                {"FingerId", touch.id}}));
    if (touches.Size() > 0) frame.Set("touches", touches);
  }
};

class AnalyticsRecorder final : public IDataRecorder {
 public:
  explicit AnalyticsRecorder(std::shared_ptr<IAnalytics> analytics) : _analytics(std::move(analytics)) {}
  ~AnalyticsRecorder() override { StopRecording(); }

  void StartRecording() override {
    _logger = std::make_shared<Logger>();
    _analytics->AddLogger(_logger);
  }
  void StopRecording() override {
    if (_logger) _analytics->RemoveLogger(_logger);
    _logger = nullptr;
  }
  void RecordData(json::Value& frame) override {
    if (_logger && _logger->events.Size() > 0)
      frame.Set("ombrix_events", std::exchange(_logger->events, json::Object()));
  }

 private:
  struct Logger final : IAnalyticsLogger {
    // An event that comes twice within one recorded frame is noise, and ignored from then on.
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool) override {
      if (ignored.contains(eventId)) return;
      if (events.Remove(eventId)) {
        ignored.insert(eventId);
        return;
      }
      json::Value values = json::Object();
      for (const auto& [name, value] : parameters) values.Set(name, value);
      events.Set(eventId, values);
    }
    json::Value events = json::Object();
    std::set<std::string> ignored;
  };

  const std::shared_ptr<IAnalytics> _analytics;
  std::shared_ptr<Logger> _logger;
};

}  // namespace

std::vector<std::shared_ptr<IDataRecorder>> MakeDataRecorders(int32_t memoryMegabytes,
                                                              std::shared_ptr<IAnalytics> analytics) {
  std::vector<std::shared_ptr<IDataRecorder>> recorders{std::make_shared<TimestampRecorder>(),
                                                        std::make_shared<MetricsRecorder>(memoryMegabytes),
                                                        std::make_shared<TouchRecorder>()};
  if (analytics) recorders.push_back(std::make_shared<AnalyticsRecorder>(std::move(analytics)));
  return recorders;
}

}  // namespace platform
