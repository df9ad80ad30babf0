#pragma once

#include "platform/telemetry/platform_metrics.h"

namespace platform {

// Lets libraries that know nothing of the game record into its metrics. Tags come as a JSON object of texts,
// bounds as an array of numbers, or blank. Creating an instrument returns the name by which the library
// updates it. From any thread.
class TelemetryBinding {
 public:
  TelemetryBinding(std::shared_ptr<PlatformMetrics> metrics, std::shared_ptr<IPlatformLogger> logger)
      : _metrics(std::move(metrics)), _logger(std::move(logger)) {}

  std::string CreateCounter(const std::string& name, const std::string& description, const std::string& unit,
                            std::string_view tags);
  std::string CreateGauge(const std::string& name, const std::string& description, const std::string& unit,
                          std::string_view tags);
  std::string CreateHistogram(const std::string& name, const std::string& description,
                              const std::string& unit, std::string_view tags,
                              std::string_view explicitBounds);
  void AddCounter(const std::string& name, int32_t valueToAdd, std::string_view tags);
  void SetGauge(const std::string& name, int32_t valueToSet, std::string_view tags);
  void ObserveHistogram(const std::string& name, double valueToObserve, std::string_view tags);

 private:
  Tags ParseTags(std::string_view text) const;
  template <class Kind>
  std::shared_ptr<Kind> Find(const std::string& name, std::string_view kind, std::string_view kindName) const;

  const std::shared_ptr<PlatformMetrics> _metrics;
  const std::shared_ptr<IPlatformLogger> _logger;
};

}  // namespace platform
