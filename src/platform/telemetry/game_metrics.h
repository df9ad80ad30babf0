#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "platform/api/i_platform_logger.h"
#include "platform/telemetry/telemetry_options.h"

namespace platform {

// Durations that the game itself tells of.
ENUM(GameManagedMetric, int32_t, ColdLoadingTime, HotLoadingTime, MatchmakingTime)

// When the program reached these points, in seconds of core::Time::Real(). It outlives any one platform.
struct PlatformManagedMetrics {
  static inline std::optional<double> BeforeSplashScreenTime, BeforeSceneLoadTime, AfterSceneLoadTime;
  static inline std::optional<double> SessionTimeStartTime;  // while the program is in the foreground
};

// Durations and counts of the game by short names, without instruments: "matchmaking_time" becomes
// "orvane.game.matchmaking_time_ms". Records some of its own, too: how long the game was in the foreground,
// and once switched on how long it took to start and how many errors left a callback. Failures end in the
// log. Main thread.
class GameMetrics {
 public:
  GameMetrics(std::shared_ptr<IPlatformMetrics> metrics, std::shared_ptr<IPlatformLogger> logger,
              GameMetricsOptions options);

  void UpdateMetricsOptions(GameMetricsOptions options);  // switching off forgets what is being measured

  void StartTracking(GameManagedMetric metric);
  void EndTracking(GameManagedMetric metric);
  void StartTracking(const std::string& metricName, const Tags& tags = {});
  void EndTracking(const std::string& metricName, const Tags& tags = {});  // its tags win over the start's
  void IncrementOccurence(const std::string& metricName, const Tags& tags = {});

  void UpdatePlatformManagedMetrics();  // the program came to the foreground
  void EndTrackingSessionTime();        // it is about to leave it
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
