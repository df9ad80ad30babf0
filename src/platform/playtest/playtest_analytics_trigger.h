#pragma once

#include "engine/core/event.h"
#include "platform/api/analytics.h"
#include "platform/playtest/playtest_records.h"

namespace platform {

// Watches all analytics events, and says when a recording must start, stop or be thrown away. There is only
// one recording at a time. The events of this class are raised one frame after the analytics event.
class PlaytestAnalyticsTrigger final : public IAnalyticsLogger, public core::Object {
 public:
  // Each start gets a new object, so that recordings of the same experiment can be told apart.
  using Experiment = std::shared_ptr<const RawActiveExperiment>;

  core::Event<const Experiment&, const std::string& /*eventName*/> OnTriggered;
  core::Event<const std::string& /*eventName*/> OnStopped, OnAborted;

  void AddExperiments(std::vector<RawActiveExperiment> experiments) { _experiments = std::move(experiments); }
  // Call when the recording of `experiment` has ended by itself. No-op if another has been triggered since.
  void ClearOngoingExperiment(const Experiment& experiment);

  void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;

 private:
  std::vector<RawActiveExperiment> _experiments;
  Experiment _ongoing;
};

}  // namespace platform
