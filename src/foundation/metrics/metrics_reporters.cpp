/*
 * Fans metrics out to a process-wide list of reporters. The three basic reports walk the list in
 * order of registration on the caller's thread, while the two timing reports build tags and go
 * through ReportSummary. One lock guards the list and stays held during the reporters' calls, so a
 * slow reporter holds up other threads, and a reporter must not call back in here: the mutex isn't
 * recursive.
 */
#include "foundation/metrics/metrics_reporters.h"

namespace foundation {

static std::mutex reportersLock;  // reporters are removed while other threads still report
static std::vector<std::shared_ptr<IMetricsReporter>> reporters;

static bool HasReporters() {
  const std::scoped_lock lock(reportersLock);
  return !reporters.empty();
}

void MetricsReporters::AddMetricReporter(std::shared_ptr<IMetricsReporter> reporter) {
  const std::scoped_lock lock(reportersLock);
  reporters.push_back(std::move(reporter));
}

void MetricsReporters::ReportCount(std::string_view key, const Tags& tags, double value) {
  const std::scoped_lock lock(reportersLock);
  for (const auto& reporter : reporters) reporter->ReportCount(key, tags, value);
}

void MetricsReporters::ReportGauge(std::string_view key, const Tags& tags, double value) {
  const std::scoped_lock lock(reportersLock);
  for (const auto& reporter : reporters) reporter->ReportGauge(key, tags, value);
}

void MetricsReporters::ReportSummary(std::string_view key, const Tags& tags, double value) {
  const std::scoped_lock lock(reportersLock);
  for (const auto& reporter : reporters) reporter->ReportSummary(key, tags, value);
}

void MetricsReporters::ReportTimer(bool succeeded, const std::string& route, const std::string& type,
                                   const std::string& code, std::chrono::nanoseconds elapsed) {
  // Saves building the tag map when nobody listens. HasReporters gives the lock back before
  // ReportSummary takes it; if the list is emptied in between, the loop does nothing.
  if (!HasReporters()) return;
  ReportSummary(
      "response_time_ns",
      {{"status", succeeded ? "success" : "fail"}, {"route", route}, {"type", type}, {"code", code}},
      static_cast<double>(elapsed.count()));
}

void MetricsReporters::ReportMessageProccessDelay(const std::string& route, const std::string& type,
                                                  std::chrono::nanoseconds elapsed) {
  if (!HasReporters()) return;
  ReportSummary("handler_delay_ns", {{"route", route}, {"type", type}}, static_cast<double>(elapsed.count()));
}

void MetricsReporters::Terminate() {
  const std::scoped_lock lock(reportersLock);
  reporters.clear();
}

}  // namespace foundation
