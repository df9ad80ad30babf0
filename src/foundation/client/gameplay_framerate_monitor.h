#pragma once

#include "engine/core/routine.h"
#include "foundation/client/game_monitor.h"

namespace foundation {

// Frames per second, sampled five times a second over the first half minute of game time.
class GameplayFramerateMonitor final : public IGameMonitor {
 public:
  using Result = std::vector<float>;

  explicit GameplayFramerateMonitor(ResultHandler<Result> resultHandler);
  ~GameplayFramerateMonitor() override { Stop(); }

  void Start(std::string source) override;
  void Stop() override;
  void Complete() override;                                    // a single sample isn't reported
  float LastMeasure() const override { return _lastMeasure; }  // also measured after the half minute

 private:
  core::Routine Sample();

  ResultHandler<Result> _resultHandler;
  core::Ref<core::RunningRoutine> _sampling;
  std::string _source;
  Result _samples;
  float _lastMeasure = 0;
  bool _started = false;
};

}  // namespace foundation
