/*
 * Times named activities between a start and an end call and sends the results to histograms, and
 * counts to counters. A started measurement waits in _running until its end takes it out. Startup
 * and session times come instead from static fields that outlive this object. The recording steps
 * run through Attempt, which turns a standard exception into a log entry.
 */
#include "platform/telemetry/game_metrics.h"

#include "engine/core/engine_log.h"
#include "engine/core/time.h"

namespace platform {

using Managed = PlatformManagedMetrics;

static const std::string NamePrefix = "orvane.game.";

static std::string ShortName(GameManagedMetric metric) {
  // There is no default case, so that a compiler can warn about a member without a name. A number
  // cast to the enum without being a member reaches the throw below.
  switch (metric) {
    case GameManagedMetric::ColdLoadingTime: return "loading_time_cold";
    case GameManagedMetric::HotLoadingTime: return "loading_time_hot";
    case GameManagedMetric::MatchmakingTime: return "matchmaking_time";
  }
  throw core::OutOfRange("GameManagedMetric has no member " + std::to_string(static_cast<int32_t>(metric)));
}

GameMetrics::GameMetrics(std::shared_ptr<IPlatformMetrics> metrics, std::shared_ptr<IPlatformLogger> logger,
                         GameMetricsOptions options)
    : _metrics(std::move(metrics)), _logger(std::move(logger)) {
  _logger->WithPrefix("[Game Metrics]");
  // Takes the same path as a later change, so the session start and the exception listener are set
  // up here too.
  UpdateMetricsOptions(options);
}

void GameMetrics::Attempt(std::string_view what, const std::function<void()>& step) {
  try {
    step();
  } catch (const std::exception& error) {
    _logger->LogError("Failed to {0}: {1}", {what, error.what()});
  }
}

void GameMetrics::UpdateMetricsOptions(GameMetricsOptions options) {
  _isEnabled = options.Enabled;
  // Otherwise a start from before the switch-off could meet an end after a later switch-on, and
  // the pause would count as well.
  if (!_isEnabled) _running.clear();
  UpdatePlatformManagedMetrics();
}

void GameMetrics::StartTracking(GameManagedMetric metric) { StartTracking(ShortName(metric)); }
void GameMetrics::EndTracking(GameManagedMetric metric) { EndTracking(ShortName(metric)); }

void GameMetrics::StartTracking(const std::string& metricName, const Tags& tags) {
  if (!_isEnabled) return;
  Attempt("start tracking metric " + metricName, [&] {
    // An existing entry is left alone, so the first start keeps counting: starts at 10 s and 12 s
    // and an end at 15 s give 5 s.
    if (!_running.try_emplace(metricName, Measurement{core::Time::Real(), tags}).second)
      throw core::InvalidOperation("Metric " + metricName + " has already started tracking");
  });
}

void GameMetrics::EndTracking(const std::string& metricName, const Tags& tags) {
  if (!_isEnabled) return;
  Attempt("end tracking metric " + metricName, [&] {
    // Takes the entry out before anything is sent, so the name can be started again even if
    // Observe throws.
    const auto running = _running.extract(metricName);
    if (!running) throw core::InvalidOperation("Metric " + metricName + " has not started tracking");
    Tags all = tags;
    // Moves over just the keys that `all` lacks: a start with mode=a, map=x and an end with mode=b
    // give mode=b, map=x.
    all.merge(running.mapped().tags);
    Observe(metricName, core::Time::Real() - running.mapped().start, all);
  });
}

void GameMetrics::IncrementOccurence(const std::string& metricName, const Tags& tags) {
  if (!_isEnabled) return;
  Attempt("increment metric " + metricName,
          [&] { _metrics->CreateCounter(NamePrefix + metricName)->Add(1, tags); });
}

void GameMetrics::Observe(const std::string& metricName, double seconds, const Tags& tags) {
  _metrics->CreateHistogram(NamePrefix + metricName, "", "ms")->Observe(seconds * 1000, tags);
}

// Clears `from`, which outlives this object, so that the next GameMetrics doesn't record the same time again.
void GameMetrics::ObserveOnce(const std::string& metricName, std::optional<double>& from,
                              const std::optional<double>& to) {
  // `from` is emptied before Observe runs, so a failure there can't lead to a second recording. If
  // either time is missing, `from` is kept for a later call.
  if (from && to) Observe(metricName, *to - *std::exchange(from, std::nullopt));
}

void GameMetrics::UpdatePlatformManagedMetrics() {
  // Set even when metrics are off, and left alone if present, so that a change of options doesn't
  // restart the session.
  if (!Managed::SessionTimeStartTime) Managed::SessionTimeStartTime = core::Time::Real();
  UnregisterCallbacks();
  if (!_isEnabled) return;
  Attempt("update platform managed metrics", [&] {
    const auto count = _metrics->CreateCounter(NamePrefix + "exception_count");
    // The listener holds the counter itself and not `this`, so it doesn't depend on the lifetime
    // of this object.
    _exceptions = core::EngineLog::Listen([count](std::string_view, std::string_view, core::LogType type) {
      if (type == core::LogType::Exception) count->Add(1);
    });
    // The order matters, as BeforeSceneLoadTime ends the first span and starts the second, which
    // clears it. Times of 1, 3 and 7 s give 2000 and 4000 ms.
    ObserveOnce("splash_screen_time", Managed::BeforeSplashScreenTime, Managed::BeforeSceneLoadTime);
    ObserveOnce("first_scene_loading_time", Managed::BeforeSceneLoadTime, Managed::AfterSceneLoadTime);
  });
}

void GameMetrics::EndTrackingSessionTime() {
  // Doesn't ask whether metrics are on. A second call before the next return to the foreground
  // finds no start and records nothing.
  if (!Managed::SessionTimeStartTime) return;
  Attempt("observe session time metric", [&] {
    Observe("session_time", core::Time::Real() - *Managed::SessionTimeStartTime);
    Managed::SessionTimeStartTime.reset();
  });
}

void GameMetrics::UnregisterCallbacks() { _exceptions.Disconnect(); }

}  // namespace platform
