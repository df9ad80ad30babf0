/*
 * Hands each event to the added loggers in turn and can print events to the log. LogEvent walks a
 * copy of the list, so an Add or Remove made by a logger counts from the next event on. An error
 * derived from std::exception is logged and ends the work of that one logger.
 */
#include "platform/analytics/analytics_loggers.h"

#include "engine/core/log.h"

namespace platform {

// Takes out the first match, so a logger that was added twice still gets each event once.
void AnalyticsLoggers::Remove(const std::shared_ptr<IAnalyticsLogger>& logger) {
  const auto added = std::ranges::find(_loggers, logger);
  if (added != _loggers.end()) _loggers.erase(added);
}

void AnalyticsLoggers::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters,
                                bool oneTime) const {
  for (const auto& logger : std::vector(_loggers)) {  // a copy, as loggers may add and remove some
    try {
      logger->LogEvent(eventId, parameters, oneTime);
    } catch (const std::exception& error) {
      logging::Error(error, "A logger of analytics failed with {event}", {eventId});
    }
  }
}

void ConsoleAnalyticsLogger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters,
                                      bool oneTime) {
  std::string lines;
  for (const auto& [name, value] : parameters) lines += name + ": " + value + "\n";
  logging::Debug("[ConsoleAnalyticsLogger] LogEvent eventId:{0} oneTime:{1}\nparameters: {2}",
                 {eventId, oneTime, lines});
}

}  // namespace platform
