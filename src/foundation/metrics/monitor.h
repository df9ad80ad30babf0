#pragma once

namespace foundation {

// Reports events to the maker's monitoring, with the monitor's id before each name: "Analytics.start".
class Monitor {
 public:
  using Parameters = std::map<std::string, std::string>;

  explicit Monitor(std::string id, Parameters defaultParameters = {})
      : Id(std::move(id)), DefaultParameters(std::move(defaultParameters)) {}
  const std::string Id;
  const Parameters DefaultParameters;  // an event's own parameters override them

  void LogEvent(const std::string& eventId, const Parameters& parameters = {}) const;

  // Sends an event to the monitoring. By default, events only show in the log.
  static std::function<void(const std::string& event, const Parameters& parameters)> Send;
};

}  // namespace foundation
