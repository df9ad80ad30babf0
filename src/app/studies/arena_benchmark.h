#pragma once

#include "engine/core/behaviour.h"

namespace metagame {
class MetagameTourConfigs;
}
namespace presentation {
class MatchArt;
}

namespace app {

// A camera's flight once around the court, the same each time.
class SceneBenchmark : public core::Behaviour {
 public:
  static constexpr float Duration = 20;  // seconds

  // `onSetup` is called at once, `onFinish` and `complete` after the flight.
  static void Run(std::function<void()> complete, const std::function<void()>& onSetup = nullptr,
                  std::function<void()> onFinish = nullptr);

 protected:
  void Update() override;

 private:
  float _elapsed = 0;
  std::function<void()> _complete, _onFinish;
};

void LogMeasured();  // logs the figures of all markers, and the device

// Measures how smoothly each arena is drawn, and logs the figures by arena.
class RudaraBenchmarkController : public core::Object {
 public:
  RudaraBenchmarkController(std::function<void()> restart, std::shared_ptr<presentation::MatchArt> art,
                            std::shared_ptr<const metagame::MetagameTourConfigs> tours)
      : _restart(std::move(restart)), _art(std::move(art)), _tours(std::move(tours)) {}

  void BenchmarkArena(const std::string& tourId);  // empty: the arenas of all tours, one after the other

 private:
  void Next();

  const std::function<void()> _restart;  // called when all arenas are measured
  const std::shared_ptr<presentation::MatchArt> _art;
  const std::shared_ptr<const metagame::MetagameTourConfigs> _tours;
  std::deque<std::string> _arenaBenchmarkQueue;  // tours
};

}  // namespace app
