/*
 * Turns the engine's pause, low-memory and frame signals into the events of ApplicationEvents. The
 * constructor subscribes three handlers and keeps their connections together. Pauses and memory
 * warnings are logged before they are passed on, and memory warnings also go to analytics once
 * that is enabled.
 */
#include "platform/device/platform_application_events.h"

#include "engine/core/application.h"
#include "engine/core/frame.h"
#include "platform/device/available_memory.h"

namespace platform {

namespace {

// The levels of phones' memory warnings: for a hidden program, and for one in the foreground.
constexpr int32_t Background = 40, UiHidden = 20, RunningCritical = 15;

// Only the two levels for a hidden program have names here; 15, the level of a warning in the
// foreground, is reported as "unknown_15".
std::string MemoryLevel(int32_t level) {
  if (level == Background) return "background";
  if (level == UiHidden) return "ui_hidden";
  return "unknown_" + std::to_string(level);
}

}  // namespace

PlatformApplicationEvents::PlatformApplicationEvents() {
  using core::Application;
  _connections.push_back(Application::PauseChanged.Add([this](bool paused) { OnPauseChanged(paused); }));
  // The engine's signal carries no level, so one is chosen by the pause state: 40 while paused,
  // otherwise 15.
  _connections.push_back(Application::LowMemory.Add(
      [this] { OnLowMemory(Application::IsPaused() ? Background : RunningCritical); }));
  _connections.push_back(core::Frame::Add(core::Phase::Update, "platform's application events",
                                          [this] { OnApplicationUpdate(); }));
}

// `logger` must not be null, as it is used at once. Until this call a null logger stands in, so
// the handlers need no check.
void PlatformApplicationEvents::SetLogger(std::shared_ptr<IPlatformLogger> logger) {
  _logger = std::move(logger);
  _logger->WithPrefix("[ApplicationEvents]");
}

void PlatformApplicationEvents::OnPauseChanged(bool paused) {
  _logger->LogDebug(paused ? "Application entered background" : "Application entered foreground");
  paused ? ApplicationEnteredBackground() : ApplicationEnteredForeground();
}

void PlatformApplicationEvents::OnLowMemory(int32_t level) {
  _logger->LogDebug("Low memory warning of level {0} received", {level});
  // A standard exception from reading the memory or sending the event is logged and goes no
  // further, so that the listeners below still get the warning.
  if (_analytics) try {
      _analytics->SendEvent("MemoryWarningReceived",
                            {{"memory_level", MemoryLevel(level)},
                             {"free_memory_mb", std::to_string(GetAvailableMemoryMB())},
                             {"trim_level_code", std::to_string(level)}});
    } catch (const std::exception& error) {
      _logger->LogError(error, "Failed to send low memory analytics event for level {0}", {level});
    }
  LowMemoryWarningReceived(level);
}

}  // namespace platform
