#pragma once

#include "foundation/client/game_monitor.h"

namespace foundation {

// How long a screen takes to open.
class OpenViewDurationMonitor final : public IGameMonitor {
 public:
  explicit OpenViewDurationMonitor(ResultHandler<int64_t /*milliseconds*/> resultHandler)
      : _resultHandler(std::move(resultHandler)) {}

  void Start(std::string source) override;
  void Stop() override { _startedAt.reset(); }  // forgets the opening: nothing is reported
  void Complete() override;
  float LastMeasure() const override { return 0; }

 private:
  ResultHandler<int64_t> _resultHandler;
  std::string _source;
  std::optional<double> _startedAt;
};

}  // namespace foundation
