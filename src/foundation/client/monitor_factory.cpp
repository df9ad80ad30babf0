/*
 * Builds the game's monitors and connects their results to analytics. Each Create function gives
 * its monitor a callback that forwards a finished result as one analytics event.
 * PerformanceMonitor joins two such monitors behind one interface and passes every call to both,
 * except that the last measure comes from the histogram alone.
 */
#include "foundation/client/monitor_factory.h"

#include "foundation/client/gameplay_framerate_monitor.h"
#include "foundation/client/histogram_monitor.h"
#include "foundation/client/open_view_duration_monitor.h"

namespace foundation {
namespace {

// Measures the frame rate and the histogram of one match.
class PerformanceMonitor final : public IGameMonitor {
 public:
  PerformanceMonitor(std::shared_ptr<IGameMonitor> framerate, std::shared_ptr<IGameMonitor> histogram)
      : _framerate(std::move(framerate)), _histogram(std::move(histogram)) {}

  // The first monitor gets a copy and the second takes the string itself, so the order of these
  // calls matters.
  void Start(std::string source) override {
    _framerate->Start(source);
    _histogram->Start(std::move(source));
  }
  void Stop() override {
    _framerate->Stop();
    _histogram->Stop();
  }
  void Complete() override {
    _framerate->Complete();
    _histogram->Complete();
  }
  float LastMeasure() const override { return _histogram->LastMeasure(); }

 private:
  std::shared_ptr<IGameMonitor> _framerate, _histogram;
};

}  // namespace

// Both monitors share one analytics object but send separate events.
std::shared_ptr<IGameMonitor> MonitorFactory::CreatePerformanceMonitor(Analytics analytics) {
  return std::make_shared<PerformanceMonitor>(CreateFramerateMonitor(analytics),
                                              CreateHistogramMonitor(analytics));
}

// The callback holds its own shared pointer, which keeps the analytics alive as long as the
// callback. The source is dropped, as this event has no place for it.
std::shared_ptr<IGameMonitor> MonitorFactory::CreateFramerateMonitor(Analytics analytics) {
  return std::make_shared<GameplayFramerateMonitor>(
      [analytics](const std::string&, const std::vector<float>& samples) {
        analytics->GameplayFramerate(samples);
      });
}

std::shared_ptr<IGameMonitor> MonitorFactory::CreateHistogramMonitor(Analytics analytics) {
  return std::make_shared<HistogramMonitor>(
      [analytics](const std::string& source, const HistogramMonitor::Histogram& result) {
        analytics->FramerateHistogram(source, result.Min, result.Max, result.BucketSize, result.ToText());
      });
}

std::shared_ptr<IGameMonitor> MonitorFactory::CreateOpenViewDurationMonitor(Analytics analytics) {
  return std::make_shared<OpenViewDurationMonitor>(
      [analytics](const std::string& source, int64_t milliseconds) {
        // A float holds whole milliseconds exactly up to 16777216, about 4.6 hours; longer times
        // are rounded.
        analytics->OpenViewDuration(source, float(milliseconds));
      });
}

}  // namespace foundation
