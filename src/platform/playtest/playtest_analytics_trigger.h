#pragma once

#include "engine/core/event.h"
#include "platform/api/analytics.h"
#include "platform/playtest/playtest_records.h"

namespace platform {

// Hears all events, and says when a recording is to start, to stop or to be thrown away. One at a time. What follows
// from an event is raised in the next frame.
class PlaytestAnalyticsTrigger final : public IAnalyticsLogger, public core::Object {
 public:
  // Each start has an object of its own.
  using Experiment = std::shared_ptr<const RawActiveExperiment>;

  core::Event<const Experiment&, const std::string& /*eventName*/> OnTriggered;
  core::Event<const std::string& /*eventName*/> OnStopped, OnAborted;

  void AddExperiments(std::vector<RawActiveExperiment> experiments) { _experiments = std::move(experiments); }
  // That recording has ended by itself. Nothing happens when another one is due already.
  void ClearOngoingExperiment(const Experiment& experiment);

  void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;

 private:
  std::vector<RawActiveExperiment> _experiments;
  Experiment _ongoing;
};

}  // namespace platform
