#include "platform/playtest/playtest_analytics_trigger.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/ref.h"

namespace platform {

static bool IsMet(const RawActiveExperiment::Conditions& conditions, const std::string& eventId,
                  const AnalyticsParameters& parameters) {
  const auto condition = conditions.find(eventId);
  return condition != conditions.end() && std::ranges::all_of(condition->second, [&](const auto& wanted) {
           const auto found = parameters.find(wanted.first);
           return found != parameters.end() && found->second == wanted.second;
         });
}

void PlaytestAnalyticsTrigger::ClearOngoingExperiment(const Experiment& experiment) {
  if (_ongoing == experiment) _ongoing = nullptr;
}

void PlaytestAnalyticsTrigger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters,
                                        bool /*oneTime*/) {
  const auto soon = [self = core::Ref<PlaytestAnalyticsTrigger>(this), eventId](auto raise) {
    core::DispatchQueue::Post([self, eventId, raise] {
      if (self) raise(*self, eventId);
    });
  };
  // Several entries may have the same id, each with conditions of its own.
  const auto mustEnd = [&](RawActiveExperiment::Conditions RawActiveExperiment::*conditions) {
    return IsMet((*_ongoing).*conditions, eventId, parameters) ||
           std::ranges::any_of(_experiments, [&](const RawActiveExperiment& experiment) {
             return experiment.Id == _ongoing->Id && IsMet(experiment.*conditions, eventId, parameters);
           });
  };
  if (!_ongoing) {
    const auto started = std::ranges::find_if(_experiments, [&](const RawActiveExperiment& experiment) {
      return IsMet(experiment.Triggers, eventId, parameters);
    });
    if (started == _experiments.end()) return;
    _ongoing = std::make_shared<RawActiveExperiment>(*started);
    soon([experiment = _ongoing](auto& self, const std::string& event) {
      self.OnTriggered(experiment, event);
    });
  } else if (mustEnd(&RawActiveExperiment::Aborters)) {
    _ongoing = nullptr;
    soon([](auto& self, const std::string& event) { self.OnAborted(event); });
  } else if (mustEnd(&RawActiveExperiment::Stoppers)) {
    _ongoing = nullptr;
    soon([](auto& self, const std::string& event) { self.OnStopped(event); });
  }
}

}  // namespace platform
