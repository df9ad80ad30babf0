#pragma once

#include "engine/core/behaviour.h"

namespace match {

class IGameplayAnalytics;

// Remembers how slow and how fast time ran during a match.
class TimeScaleMonitor final : public core::Behaviour {
 public:
  void Initialize(float expectedTimeScale, std::shared_ptr<IGameplayAnalytics> analytics);
  void StopMonitoring();  // also reports the result

 protected:
  void Update() override { Sample(); }
  void LateUpdate() override { Sample(); }
  void OnDestroy() override { StopMonitoring(); }

 private:
  void Sample();

  std::shared_ptr<IGameplayAnalytics> _analytics;  // null unless monitoring
  float _expectedTimeScale = 1, _minTimeScale = 1, _maxTimeScale = 1;
};

}  // namespace match
