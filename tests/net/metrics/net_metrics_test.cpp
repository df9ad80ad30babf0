/*
 * Checks the connection measurements that are gathered for a match and the reports made of them.
 * Setup comes first, then Connect supplies functions that read the round trip time, the loss and
 * the state of the connection, and stepping the frames takes samples. A report is made when the
 * measurement stops or another match begins, and goes to the listeners and, if there is an
 * address, to a server. The measurements live in static state that the tests share.
 */
#include "net/metrics/net_metrics.h"

#include <gtest/gtest.h>

#include "backend/backend.h"
#include "engine/core/engine_test.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/until.h"

namespace net {

class NetMetricsTest : public core::EngineTest {
 protected:
  // Without this the next test would start with the settings and the measurement of this one.
  ~NetMetricsTest() override { NetMetricsSW::Disable(); }

  void Setup(const std::string& url = "") {
    NetMetricsSW::Setup({.Url = url, .Version = "1.2", .RequestIntervalms = 10'000});
  }
  void Connect(const std::string& match) {
    NetMetricsSW::Initialize({.RTT = [this] { return roundTripTime; },
                              .Loss = [] { return 2; },
                              .IsConnected = [this] { return isConnected; }},
                             NetMetricsGameRoom::Gameplay, "eu", match);
  }
  void Lose() {
    NetMetricsSW::ConnectionStateChanged(NetMetricsGameRoom::Gameplay,
                                         NetMetricsSW::ConnectionState::Disconnected, false);
  }
  void Sample(int32_t newRoundTripTime) {
    roundTripTime = newRoundTripTime;
    // One step slightly longer than the interval of 10,000 ms takes exactly one sample.
    core::Frame::Step(10.01);
  }

  int32_t roundTripTime = 0;
  bool isConnected = true;
  std::vector<NetMetricsSW::Parameters> reports;
  core::Connection listener = NetMetricsSW::AddListener(
      NetMetricsGameRoom::Gameplay, [this](const std::string&, const NetMetricsSW::Parameters& parameters) {
        reports.push_back(parameters);
      });
};

TEST_F(NetMetricsTest, ReportsWhatTheConnectionWasLike) {
  Connect("m0");  // not reported before Setup
  Setup();
  Connect("m1");
  for (const int32_t time : {100, 200, 300}) Sample(time);
  isConnected = false;
  // Samples taken without a connection don't count: with this one the running average would rise
  // to 400, but the maximum stays at 200.
  Sample(1000);
  Lose();
  // A second loss without a new connection in between isn't counted, so the two calls here and the
  // later one give 2.
  Lose();
  isConnected = true;
  Connect("m1");  // reconnected to the same match
  Lose();
  roundTripTime = 0;
  // Another match ends the measurement of m1 and reports it, whereas connecting to m1 again went
  // on with it.
  Connect("m2");
  ASSERT_EQ(reports.size(), 1);
  const auto& report = reports[0];
  EXPECT_EQ(report.at("ping_mean"), "150");  // the mean of the running averages 100, 150 and 200
  EXPECT_EQ(report.at("ping_max"), "200");
  EXPECT_EQ(report.at("ping_median"), "150");
  // The jitter follows the running averages, which are 50 apart, and not the samples, which are
  // 100 apart.
  EXPECT_EQ(report.at("jitter_min"), "50");
  EXPECT_EQ(report.at("packet_loss_mean"), "2");
  EXPECT_EQ(report.at("disconnection_rate"), "2");
  EXPECT_EQ(report.at("server_region"), "eu");

  NetMetricsSW::Stop(NetMetricsGameRoom::Gameplay);
  NetMetricsSW::Stop(NetMetricsGameRoom::Gameplay);
  ASSERT_EQ(reports.size(), 2);
  // Nothing was sampled for m2, and -1 stands for a missing value.
  EXPECT_EQ(reports[1].at("ping_mean"), "-1");
}

TEST_F(NetMetricsTest, ARunningMeasurementCanBeAsked) {
  Setup();
  EXPECT_EQ(NetMetricsSW::SharedInstance(NetMetricsGameRoom::Gameplay), nullptr);
  Connect("m1");
  NetMetricsSW& metrics = *NetMetricsSW::SharedInstance(NetMetricsGameRoom::Gameplay);
  EXPECT_EQ(metrics.Ping(), -1);
  EXPECT_EQ(metrics.Jitter(), -1);
  EXPECT_EQ(metrics.Rollbacks(), -1);
  EXPECT_EQ(metrics.PacketLoss(), 2);
  for (const int32_t time : {100, 200}) Sample(time);
  EXPECT_EQ(metrics.Ping(), 150);
  EXPECT_EQ(metrics.Jitter(), 50);
  Lose();
  // Taking the count also resets it, so the same loss isn't returned twice.
  EXPECT_EQ(metrics.TakeDisconnectionCount(), 1);
  EXPECT_EQ(metrics.TakeDisconnectionCount(), 0);
  EXPECT_EQ(metrics.TakePreMatchDisconnectionCount(), 0);

  listener.Disconnect();
  NetMetricsSW::Stop(NetMetricsGameRoom::Gameplay);
  EXPECT_TRUE(reports.empty());
}

TEST_F(NetMetricsTest, ReportsWaitForTheServer) {
  logging::Capture log;
  Setup("http://127.0.0.1:1");
  Connect("m1");
  Sample(25000);
  NetMetricsSW::Stop(NetMetricsGameRoom::Gameplay);
  // Sending goes on in the background, so frames are stepped in tiny amounts until the condition
  // holds.
  const auto until = [](const std::function<bool()>& holds) {
    return core::testing::Until(holds, [] { core::Frame::Step(0.001); });
  };
  ASSERT_TRUE(until([&] { return log.Contains("NetMetrics"); }));

  std::vector<json::Value> received;
  backend::Options options;
  options.data = core::Folders::Data() / "backend";
  options.content = core::Folders::Content() / "metagame";
  options.print = [&](const std::string& line) {  // called on another thread
    // The line is copied and handed to the queue that the frames work off, so the vector is only
    // touched on the test's thread.
    core::DispatchQueue::Post([&, line] { received.push_back(json::Parse(line)["metrics"]); });
  };
  const backend::Backend backend(options);
  Setup("http://127.0.0.1:" + std::to_string(backend.MetricsPort()));
  // The report of m1 couldn't be delivered and was kept. It arrives first now, with its sample of
  // 25000 limited to 20000.
  Connect("m2");
  ASSERT_TRUE(until([&] { return !received.empty(); }));
  EXPECT_EQ(received[0]["PingMax"], json::Value(20000));
  EXPECT_EQ(received[0]["Room"], "gameplay");
  EXPECT_EQ(received[0]["Version"], "1.2");
}

}  // namespace net
