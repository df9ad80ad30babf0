#pragma once

#include "configuration/client_config.h"
#include "engine/core/ordered_map.h"
#include "foundation/metrics/startup_loading_time_analytics.h"

namespace analytics {
class RudaraAnalytics;
}

namespace session {

// Reports how long each step of a start took, as one group of events for each start or restart. Steps that
// run before there are any analytics are reported later. Nothing is measured once everything is loaded, or
// while operators have this switched off.
class StartupLoadingTime final : public foundation::IStartupLoadingTimeAnalytics {
 public:
  using Milliseconds = std::function<int64_t()>;  // since an arbitrary moment
  explicit StartupLoadingTime(std::shared_ptr<const configuration::IClientConfigProvider> configuration,
                              Milliseconds now = Now);

  // Begins a new measurement. `elapsed` milliseconds of this start have already passed, and are reported as
  // its first step.
  void SetupMode(bool isRestarting, int64_t elapsed = 0);
  void ReEvaluateAfterConfigLoaded();
  void InjectAnalytics(std::shared_ptr<analytics::RudaraAnalytics> analytics);

  void RegisterLoadingEnded() override;  // steps that haven't ended yet are still reported
  void RegisterMethodStart(const std::string& className, const std::string& memberName) override;
  void RegisterMethodEnd(const std::string& className, const std::string& memberName) override;
  void ResumeMeasureTime() override;
  void StopMeasureTime() override;  // while the player decides something

 private:
  struct TimeDetails {
    std::string ClassName, MethodName;
    std::optional<int64_t> StartingAtMilliseconds, EndingAtMilliseconds;
  };
  struct Recording {
    std::string SessionId;
    bool IsRestarting = false, HasEnded = false;
    core::OrderedMap<std::string, TimeDetails> NotSent, PartiallySent;
    int64_t Elapsed = 0;
    std::optional<int64_t> RunningSince;
  };

  static int64_t Now();
  bool IsEnabled() const { return _configuration->Config().StartupLoadingTimeAnalytics.enabled; }
  int64_t Elapsed() const;
  void SendStart(const TimeDetails& details) const;
  void SendEnd(const TimeDetails& details) const;
  void EndIfFinished();

  const std::shared_ptr<const configuration::IClientConfigProvider> _configuration;
  const Milliseconds _now;
  std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  std::optional<Recording> _recording;
};

using foundation::TimedStep;

}  // namespace session
