#pragma once

#include "foundation/metrics/metrics_reporters.h"

namespace foundation {

// Sends metrics with their tags to a statsd daemon once a second, many in one datagram. Datagrams may get
// lost. Counts with equal keys and tags are added up.
class StatsdMetricsReporter final : public IMetricsReporter {
 public:
  StatsdMetricsReporter(const std::string& host, int32_t port, std::string prefix, const Tags& constantTags);
  ~StatsdMetricsReporter() override;  // sends the rest

  void ReportCount(std::string_view key, const Tags& tags, double value) override;
  void ReportGauge(std::string_view key, const Tags& tags, double value) override {
    Add(key, tags, value, "g");
  }
  void ReportSummary(std::string_view key, const Tags& tags, double value) override {
    Add(key, tags, value, "ms");
  }

 private:
  void Add(std::string_view key, const Tags& tags, double value, const char* kind);
  void Append(std::string_view key, std::string_view tags, double value, const char* kind);
  void SendIfDue();
  void Send();
  void SendDatagram();

  std::string _prefix, _constantTags;
  int _socket = -1;
  std::mutex _lock;
  std::map<std::pair<std::string, std::string>, double> _counts;  // by key and tags
  std::string _datagram;
  std::chrono::steady_clock::time_point _sent = std::chrono::steady_clock::now();
};

}  // namespace foundation
