/*
 * Merges an event's parameters with the monitor's defaults and hands the result to the replaceable
 * Send function.
 */
#include "foundation/metrics/monitor.h"

#include "engine/core/log.h"

namespace foundation {

std::function<void(const std::string&, const Monitor::Parameters&)> Monitor::Send =
    [](const std::string& event, const Parameters& parameters) {
      std::vector<std::string> texts;
      for (const auto& [name, value] : parameters) texts.push_back(name + "=" + value);
      logging::Debug("Monitoring: {event} {parameters}", {event, texts});
    };

void Monitor::LogEvent(const std::string& eventId, const Parameters& parameters) const {
  Parameters all = parameters;
  // insert keeps keys already present, so the event's value wins. An empty value of its own
  // therefore suppresses the default as well.
  all.insert(DefaultParameters.begin(), DefaultParameters.end());
  std::erase_if(all, [](const auto& parameter) { return parameter.second.empty(); });
  Send(Id + "." + eventId, all);
}

}  // namespace foundation
