#pragma once

#include "platform/api/analytics.h"
#include "platform/api/application_events.h"
#include "platform/api/i_platform_logger.h"

namespace platform {

// Passes on the events of core::Application and of each frame, until it is disposed of.
class PlatformApplicationEvents final : public ApplicationEvents {
 public:
  PlatformApplicationEvents();

  void SetLogger(std::shared_ptr<IPlatformLogger> logger);
  void EnableAnalytics(std::shared_ptr<IAnalytics> analytics) { _analytics = std::move(analytics); }
  void Dispose() { _connections.clear(); }

 private:
  void OnPauseChanged(bool paused);
  void OnLowMemory(int32_t level);

  std::shared_ptr<IPlatformLogger> _logger = MakeNullPlatformLogger();
  std::shared_ptr<IAnalytics> _analytics;
  std::vector<core::Connection> _connections;
};

}  // namespace platform
