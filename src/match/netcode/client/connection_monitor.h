#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/scene_object.h"
#include "match/netcode/client/healthcheck_client.h"

namespace match {

class IConnectionAnalytics;

ENUM(ConnectionMonitorLocation, int32_t, Undefined, MainHub, Bullseye, Match)

// Regularly asks a connection whether it still answers, and shows a popup while it doesn't. Lives on a scene
// object of its own, which the creator must destroy.
class ConnectionMonitor final : public core::Behaviour {
 public:
  struct Settings {
    core::Ref<IHealthcheckClient> Client;
    std::function<core::Ref<core::SceneObject>()> ShowBadConnectionPopup;
    float HealthcheckPeriod = 3, MaxToleranceTime = 0.6f;  // seconds
    std::shared_ptr<IConnectionAnalytics> Analytics;       // may be null
    ConnectionMonitorLocation Location = ConnectionMonitorLocation::Undefined;
  };
  static ConnectionMonitor& Create(Settings settings);

  explicit ConnectionMonitor(Settings settings) : _settings(std::move(settings)) {}

 protected:
  void Start() override;
  void Update() override;
  void OnDestroy() override { HidePopup(); }

 private:
  void SendHealthcheck();
  void OnAnswer();
  void OnConnectionDropped();
  void HidePopup();

  const Settings _settings;
  double _lastCheckTime = 0;
  float _currentWaitingTime = 0;
  bool _waitingForResponse = false;
  std::optional<double> _droppedSince;
  core::Ref<core::SceneObject> _popup;
};

}  // namespace match
