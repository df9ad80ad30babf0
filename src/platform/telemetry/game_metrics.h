#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "platform/api/i_platform_logger.h"
#include "platform/telemetry/telemetry_options.h"

namespace platform {

// Durations that the game itself reports.
ENUM(GameManagedMetric, int32_t, ColdLoadingTime, HotLoadingTime, MatchmakingTime)

// When the program reached these points, in seconds of core::Time::Real(). The values stay when the
// platform's services are created anew.
struct PlatformManagedMetrics {
  static inline std::optional<double> BeforeSplashScreenTime, BeforeSceneLoadTime, AfterSceneLoadTime;
  static inline std::optional<double> SessionTimeStartTime;  // set while the program is in the foreground
};

// Records durations and counts of the game. Callers need no instruments, only short names: "matchmaking_time"
// becomes "orvane.game.matchmaking_time_ms". Also records how long the game was in the foreground and, once
// switched on, how long it took to start and how many errors left a callback. Failures are only logged. Main
// thread only.
class GameMetrics {
 public:
  GameMetrics(std::shared_ptr<IPlatformMetrics> metrics, std::shared_ptr<IPlatformLogger> logger,
              GameMetricsOptions options);

  void UpdateMetricsOptions(GameMetricsOptions options);  // switching off forgets what is being measured

  void StartTracking(GameManagedMetric metric);
  void EndTracking(GameManagedMetric metric);
  void StartTracking(const std::string& metricName, const Tags& tags = {});
  // If StartTracking was given the same tag with another value, the value given here counts.
  void EndTracking(const std::string& metricName, const Tags& tags = {});
  void IncrementOccurence(const std::string& metricName, const Tags& tags = {});

  void UpdatePlatformManagedMetrics();  // call when the program comes to the foreground
  void EndTrackingSessionTime();        // call before it leaves the foreground
  void UnregisterCallbacks();

 private:
  struct Measurement {
    double start = 0;
    Tags tags;
  };

  void Observe(const std::string& metricName, double seconds, const Tags& tags = {});
  void ObserveOnce(const std::string& metricName, std::optional<double>& from,
                   const std::optional<double>& to);
  void Attempt(std::string_view what, const std::function<void()>& step);

  const std::shared_ptr<IPlatformMetrics> _metrics;
  const std::shared_ptr<IPlatformLogger> _logger;
  bool _isEnabled = false;
  std::map<std::string, Measurement> _running;
  core::Connection _exceptions;
};

}  // namespace platform
