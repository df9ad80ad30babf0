#pragma once

namespace foundation {

// Reports events under a name of its own, "Analytics.start", to the maker's monitoring.
class Monitor {
 public:
  using Parameters = std::map<std::string, std::string>;

  explicit Monitor(std::string id, Parameters defaultParameters = {})
      : Id(std::move(id)), DefaultParameters(std::move(defaultParameters)) {}
  const std::string Id;
  const Parameters DefaultParameters;  // the event's own go before them

  void LogEvent(const std::string& eventId, const Parameters& parameters = {}) const;

  // The monitoring itself. Without one events only show in the log.
  static std::function<void(const std::string& event, const Parameters& parameters)> Send;
};

}  // namespace foundation
