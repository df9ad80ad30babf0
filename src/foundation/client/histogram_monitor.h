#pragma once

#include "engine/core/routine.h"
#include "foundation/client/game_monitor.h"

namespace foundation {

// Counts frames by how long they took, over half a minute of game time.
class HistogramMonitor final : public IGameMonitor {
 public:
  struct Histogram {
    int32_t BucketSize = 1;
    int32_t Min = INT32_MAX, Max = 0;                 // milliseconds
    std::vector<std::pair<int32_t, int32_t>> Bucket;  // frame times with numbers of frames, shortest first

    std::string ToText() const;  // 16:40,17:12,33:1
  };

  explicit HistogramMonitor(ResultHandler<Histogram> resultHandler);
  ~HistogramMonitor() override { Stop(); }

  void Start(std::string source) override;
  void Stop() override;
  void Complete() override;  // a single bucket isn't reported
  float LastMeasure() const override { return _lastMeasure; }

 private:
  core::Routine Measure();
  void Count(float seconds);
  void Clear();

  ResultHandler<Histogram> _resultHandler;
  core::Ref<core::RunningRoutine> _measuring;
  std::string _source;
  Histogram _histogram;
  float _lastMeasure = 0;
  bool _started = false;
};

}  // namespace foundation
