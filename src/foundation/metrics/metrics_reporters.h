#pragma once

namespace foundation {

class IMetricsReporter {
 public:
  using Tags = std::map<std::string, std::string>;

  virtual ~IMetricsReporter() = default;
  virtual void ReportCount(std::string_view key, const Tags& tags, double value) = 0;
  virtual void ReportGauge(std::string_view key, const Tags& tags, double value) = 0;
  virtual void ReportSummary(std::string_view key, const Tags& tags, double value) = 0;
};

// Hands every metric of the process to every reporter; with none, metrics are dropped. Metrics may
// come from any thread.
class MetricsReporters {
 public:
  using Tags = IMetricsReporter::Tags;

  static void AddMetricReporter(std::shared_ptr<IMetricsReporter> reporter);
  static void ReportCount(std::string_view key, const Tags& tags, double value);
  static void ReportGauge(std::string_view key, const Tags& tags, double value);
  static void ReportSummary(std::string_view key, const Tags& tags, double value);
  // How long a call between servers took, and how long it waited for its handler; summaries in nanoseconds.
  static void ReportTimer(bool succeeded, const std::string& route, const std::string& type,
                          const std::string& code, std::chrono::nanoseconds elapsed);
  static void ReportMessageProccessDelay(const std::string& route, const std::string& type,
                                         std::chrono::nanoseconds elapsed);

  static void Terminate();  // forgets all reporters
};

}  // namespace foundation
