/*
 * Runs a cycle of healthchecks from Update(), which either rests until the period is over or waits
 * for an answer. An answer sends it back to resting, while a wait beyond the tolerance starts
 * another check at once. One outage can thus span many checks, and _droppedSince holds its start
 * until an answer closes it.
 */
#include "match/netcode/client/connection_monitor.h"

#include "engine/core/time.h"
#include "match/netcode/client/gameplay_analytics.h"

namespace match {

ConnectionMonitor& ConnectionMonitor::Create(Settings settings) {
  return core::SceneObject::Create("ConnectionMonitor").Add<ConnectionMonitor>(std::move(settings));
}

void ConnectionMonitor::Start() { _lastCheckTime = core::Time::Now(); }

void ConnectionMonitor::Update() {
  const float tolerance = _settings.MaxToleranceTime;
  if (_waitingForResponse) {
    const float before = _currentWaitingTime;
    _currentWaitingTime += core::Time::Delta();
    // True just in the frame that crosses the limit: with a tolerance of 0.6, a step from 0.59 to
    // 0.61 reports a drop.
    if (before <= tolerance && _currentWaitingTime > tolerance) OnConnectionDropped();
  } else if (core::Time::Now() - _lastCheckTime > _settings.HealthcheckPeriod) {
    SendHealthcheck();
  }
}

void ConnectionMonitor::SendHealthcheck() {
  _currentWaitingTime = 0;
  _waitingForResponse = true;
  if (!_settings.Client) return;
  _settings.Client->SendHealthCheck([self = core::Ref<ConnectionMonitor>(this)] {
    if (self) self->OnAnswer();
  });
}

void ConnectionMonitor::OnAnswer() {
  _waitingForResponse = false;
  _lastCheckTime = core::Time::Now();
  const auto droppedSince = std::exchange(_droppedSince, std::nullopt);
  if (!droppedSince) return;
  HidePopup();
  if (_settings.Analytics)
    _settings.Analytics->ConnectionStabilized(core::Name(_settings.Location),
                                              static_cast<float>(core::Time::Now() - *droppedSince));
}

void ConnectionMonitor::OnConnectionDropped() {
  // Later timeouts of the same outage skip this block, so they neither move its start nor open a
  // second popup.
  if (!_droppedSince) {
    if (_settings.Analytics) _settings.Analytics->ConnectionDropped(core::Name(_settings.Location));
    _droppedSince = core::Time::Now();
    _popup = _settings.ShowBadConnectionPopup();
  }
  SendHealthcheck();
}

void ConnectionMonitor::HidePopup() {
  if (_popup) _popup->Destroy();
  _popup = nullptr;
}

}  // namespace match
