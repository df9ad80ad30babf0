/*
 * Sends metrics over a real UDP socket on the local machine and compares the text that arrives.
 * Reports go through a shared registry to the reporters added to it, and Terminate makes them send
 * what they have gathered. A second test adds and removes reporters while another thread keeps
 * reporting.
 */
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
  // The port was left at zero for the system to choose, so it has to be read back before the
  // reporter can use it.
  getsockname(daemon, reinterpret_cast<sockaddr*>(&address), &size);
  const auto received = [&] {
    char lines[2000];
    // MSG_DONTWAIT keeps a lost packet from blocking the test; the -1 it gives then becomes an
    // empty text.
    return std::string(lines, std::max<ssize_t>(recv(daemon, lines, sizeof lines, MSG_DONTWAIT), 0));
  };

  MetricsReporters::ReportCount("nobody", {}, 1);
  MetricsReporters::AddMetricReporter(std::make_shared<StatsdMetricsReporter>(
      "127.0.0.1", ntohs(address.sin_port), "rudara..", IMetricsReporter::Tags{{"game", "rudara"}}));
  // The thousand counts of 3 are added up and leave as the single line with 3000.
  for (int i = 0; i < 1000; ++i) MetricsReporters::ReportCount("joined", {{"a", "1"}, {"b", "2"}}, 3);
  MetricsReporters::ReportGauge("rooms", {}, 0.5);
  // Two microseconds are sent as 2000 nanoseconds.
  MetricsReporters::ReportTimer(false, "r", "rpc", "TRW-504", std::chrono::microseconds(2));
  MetricsReporters::Terminate();
  EXPECT_EQ(received(),
            "rudara.rooms:0.5|g|#game:rudara\n"
            "rudara.response_time_ns:2000|ms|#game:rudara,code:TRW-504,route:r,status:fail,type:rpc\n"
            "rudara.joined:3000|c|#game:rudara,a:1,b:2");
  close(daemon);
}

// Has no expectations: it passes if reporters can be dropped in the middle of a report without a
// crash or a hang.
TEST(MetricsReporters, GoWhileOtherThreadsReport) {
  std::atomic<bool> isOver = false;
  std::thread other([&] {
    while (!isOver) MetricsReporters::ReportSummary("frame_time", {}, 1);
  });
  for (int i = 0; i < 300; ++i) {
    MetricsReporters::AddMetricReporter(
        std::make_shared<StatsdMetricsReporter>("127.0.0.1", 9, "", IMetricsReporter::Tags()));
    MetricsReporters::Terminate();
  }
  isOver = true;
  other.join();
}

}  // namespace foundation
