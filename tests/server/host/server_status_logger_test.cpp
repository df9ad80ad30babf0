/*
 * Tests when ServerStatusLogger reports the numbers of clients and matches, with a reporter that
 * notes each gauge as text.
 */
#include "server/host/server_status_logger.h"

#include <gtest/gtest.h>

#include "foundation/metrics/metrics_reporters.h"
#include "net/udp_server.h"
#include "server/host/counted_matches.h"

namespace server {
namespace {

struct Gauges final : foundation::IMetricsReporter {
  void ReportCount(std::string_view, const Tags&, double) override {}
  void ReportGauge(std::string_view key, const Tags& tags, double value) override {
    seen += std::string(key) + "@" + tags.at("pod_name") + "=" + std::to_string(std::lround(value)) + " ";
  }
  void ReportSummary(std::string_view, const Tags&, double) override {}
  std::string seen;
};

TEST(ServerStatusLoggerTest, ReportsAtOnceAndEveryTenSeconds) {
  const auto gauges = std::make_shared<Gauges>();
  foundation::MetricsReporters::AddMetricReporter(gauges);
  const auto matches = std::make_shared<CountedMatches>();
  ServerStatusLogger logger(core::Make<net::UdpServer>(nullptr), matches, "default", "here");
  logger.Update(0.05);
  matches->count = 2;
  logger.Update(9.9);
  // Only 9.95 seconds have passed, so there is just the report of the first Update(), from before
  // the count became 2.
  EXPECT_EQ(std::exchange(gauges->seen, ""), "vessa_connected_clients@here=0 running_matches@here=0 ");
  logger.Update(0.2);
  // 9.95 + 0.2 = 10.15 seconds, so the second report is due, now with both matches.
  EXPECT_EQ(gauges->seen, "vessa_connected_clients@here=0 running_matches@here=2 ");
  // The reporter was added through a static call and would otherwise stay registered after this
  // test.
  foundation::MetricsReporters::Terminate();
}

}  // namespace
}  // namespace server
