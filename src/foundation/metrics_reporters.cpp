/*
 * Hands each count, gauge and summary to the reporters in order of registration, on the caller's
 * thread. No lock guards the list, so adding, reporting and clearing must not overlap between
 * threads.
 */
#include "foundation/metrics_reporters.h"

namespace foundation {

static std::vector<std::shared_ptr<IMetricsReporter>> reporters;

void MetricsReporters::AddMetricReporter(std::shared_ptr<IMetricsReporter> reporter) {
  reporters.push_back(std::move(reporter));
}

void MetricsReporters::ReportCount(std::string_view key, const Tags& tags, double value) {
  for (const auto& reporter : reporters) reporter->ReportCount(key, tags, value);
}

void MetricsReporters::ReportGauge(std::string_view key, const Tags& tags, double value) {
  for (const auto& reporter : reporters) reporter->ReportGauge(key, tags, value);
}

void MetricsReporters::ReportSummary(std::string_view key, const Tags& tags, double value) {
  for (const auto& reporter : reporters) reporter->ReportSummary(key, tags, value);
}

// Gives up the list's shares; a reporter that nobody else owns is destroyed here.
void MetricsReporters::Terminate() { reporters.clear(); }

}  // namespace foundation
