#include "foundation/metrics/statsd_metrics_reporter.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

namespace foundation {

TEST(StatsdMetricsReporter, SendsLinesThatTheDaemonReads) {
  const int daemon = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  ASSERT_EQ(bind(daemon, reinterpret_cast<sockaddr*>(&address), size), 0);
  getsockname(daemon, reinterpret_cast<sockaddr*>(&address), &size);
  const auto received = [&] {
    char line[200];
    return std::string(line, std::max<ssize_t>(recv(daemon, line, sizeof line, MSG_DONTWAIT), 0));
  };

  MetricsReporters::ReportCount("nobody", {}, 1);
  MetricsReporters::AddMetricReporter(std::make_shared<StatsdMetricsReporter>(
      "127.0.0.1", ntohs(address.sin_port), "rudara..", IMetricsReporter::Tags{{"game", "rudara"}}));
  MetricsReporters::ReportCount("joined", {{"a", "1"}, {"b", "2"}}, 3);
  EXPECT_EQ(received(), "rudara.joined:3|c|#game:rudara,a:1,b:2");
  MetricsReporters::ReportGauge("rooms", {}, 0.5);
  EXPECT_EQ(received(), "rudara.rooms:0.5|g|#game:rudara");
  MetricsReporters::ReportTimer(false, "r", "rpc", "TRW-504", std::chrono::microseconds(2));
  EXPECT_EQ(received(),
            "rudara.response_time_ns:2000|ms|#game:rudara,code:TRW-504,route:r,status:fail,type:rpc");
  MetricsReporters::Terminate();
  close(daemon);
}

}  // namespace foundation
