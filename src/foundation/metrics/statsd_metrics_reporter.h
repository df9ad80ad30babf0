#pragma once

#include "foundation/metrics/metrics_reporters.h"

namespace foundation {

// Sends metrics to a statsd daemon, with tags: one datagram each, which may get lost.
class StatsdMetricsReporter final : public IMetricsReporter {
 public:
  StatsdMetricsReporter(const std::string& host, int32_t port, std::string prefix, const Tags& constantTags);
  ~StatsdMetricsReporter() override;

  void ReportCount(std::string_view key, const Tags& tags, double value) override {
    Send(key, tags, value, "c");
  }
  void ReportGauge(std::string_view key, const Tags& tags, double value) override {
    Send(key, tags, value, "g");
  }
  void ReportSummary(std::string_view key, const Tags& tags, double value) override {
    Send(key, tags, value, "ms");
  }

 private:
  void Send(std::string_view key, const Tags& tags, double value, const char* kind) const;

  std::string _prefix, _constantTags;
  int _socket = -1;
};

}  // namespace foundation
