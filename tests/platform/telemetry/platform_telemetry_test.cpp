#include "platform/telemetry/platform_telemetry.h"

#include "engine/core/engine_log.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "platform/api/recording_logger.h"
#include "platform/api/recording_networking.h"

namespace platform {
namespace {

using core::Frame;

struct PlatformTelemetryTest : core::EngineTest {
  Identification identification;
  ApplicationEvents events;
  std::shared_ptr<RecordingNetworking> networking = std::make_shared<RecordingNetworking>();
  std::shared_ptr<RecordingLogger> logger = std::make_shared<RecordingLogger>();
  const std::shared_ptr<PlatformThreading> threading = std::make_shared<PlatformThreading>();
  std::unique_ptr<PlatformTelemetry> telemetry;
  core::Connection onFlush;
  int flushes = 0;

  PlatformTelemetryTest() {
    identification.ProjectId = "courtfall";
    for (auto* stamp :
         {&PlatformManagedMetrics::BeforeSplashScreenTime, &PlatformManagedMetrics::BeforeSceneLoadTime,
          &PlatformManagedMetrics::AfterSceneLoadTime, &PlatformManagedMetrics::SessionTimeStartTime})
      stamp->reset();
  }

  ~PlatformTelemetryTest() override {
    if (telemetry) telemetry->Metrics()->GetDirtyMetrics();  // leaves nothing for the next test
  }

  void Start(TelemetryOptions options) {
    telemetry = std::make_unique<PlatformTelemetry>(std::move(options), identification, events, networking,
                                                    threading, logger, PlatformType::Linux, 0.5);
    onFlush = telemetry->OnFlush.Add([this](const auto&) { ++flushes; });
  }

  // Waits in real time, which the worker's thread needs.
  void StepUntil(const std::function<bool()>& reached) {
    EXPECT_TRUE(core::testing::Until(reached, [] { Frame::Step(0.1); }));
  }
  void StepUntilFlush() {
    StepUntil([this, before = flushes] { return flushes > before; });
  }

  // Returns the names of the metrics in each request.
  std::vector<std::string> Sent() const {
    std::vector<std::string> sent;
    for (const NetworkRequest& request : networking->Requests) {
      const json::Value body = json::Parse(request.Body.value());
      std::string names;
      for (const json::Value& metric : body["resourceMetrics"][0]["scopeMetrics"][0]["metrics"].Items())
        names += (names.empty() ? "" : " ") + metric["name"].Text();
      sent.push_back(std::move(names));
    }
    return sent;
  }
};

TEST_F(PlatformTelemetryTest, ExportsWhatChangedAtEachInterval) {
  Start({.FlushInterval = 2000, .SamplingRate = 1});
  const auto counter = telemetry->Metrics()->CreateCounter("strokes");
  counter->Add(3);
  Frame::Step(1.9);
  EXPECT_TRUE(networking->Requests.empty());
  StepUntilFlush();
  ASSERT_EQ(Sent(), (std::vector<std::string>{"strokes"}));
  Frame::Step(1, 5);
  EXPECT_EQ(Sent().size(), 1u);  // nothing changed
  counter->Add(1);
  StepUntilFlush();
  EXPECT_EQ(Sent().size(), 2u);

  const NetworkRequest request = networking->Requests[0];
  EXPECT_EQ(request.Method, HTTPMethod::Post);
  EXPECT_EQ(request.Url, "http://telemetry.platform.localhost:4318/v1/metrics");
  const json::Value resource = json::Parse(*request.Body)["resourceMetrics"][0]["resource"];
  EXPECT_EQ(json::Write(resource["attributes"]),
            R"([{"key":"service.name","value":{"stringValue":"courtfall:production"}}])");
}

TEST_F(PlatformTelemetryTest, OnlySampledInstallationsExport) {
  Start({.FlushInterval = 1000, .SamplingRate = 0.5});  // this installation's sample value is 0.5
  std::string told;
  const auto listener = telemetry->OnUpdateSamplingRate.Add([&](bool on) { told += on ? "on " : "off "; });
  telemetry->Metrics()->CreateCounter("strokes")->Add(3);
  Frame::Step(1, 3);
  for (const double rate : {1.5, -0.1, 0.6}) telemetry->UpdateSamplingRate(rate);
  EXPECT_EQ(told, "off off on ");
  EXPECT_TRUE(networking->Requests.empty());
  StepUntilFlush();
  EXPECT_EQ(Sent(), (std::vector<std::string>{"strokes"}));  // includes what was recorded before
}

TEST_F(PlatformTelemetryTest, LeavingTheForegroundExportsOnce) {
  Start({.FlushInterval = 1000, .SamplingRate = 1});
  const auto counter = telemetry->Metrics()->CreateCounter("strokes");
  events.ApplicationEnteredBackground();
  ASSERT_EQ(Sent(), (std::vector<std::string>{"strokes orvane.game.session_time_ms"}));
  counter->Add(1);
  Frame::Step(1, 5);
  EXPECT_EQ(Sent().size(), 1u);
  events.ApplicationEnteredForeground();
  Frame::Step(0.9);
  EXPECT_EQ(Sent().size(), 1u);
  StepUntilFlush();
  EXPECT_EQ(Sent().size(), 2u);
}

TEST_F(PlatformTelemetryTest, AFailedExportIsLoggedAndTheNextOneComes) {
  Start({.FlushInterval = 1000, .SamplingRate = 1});
  const auto counter = telemetry->Metrics()->CreateCounter("strokes");
  logger->Lines->clear();
  networking->ThrowsOnSend = true;
  StepUntil([&] { return logger->Lines->size() == 2; });
  EXPECT_EQ(logger->Lines->back(), "ERROR [Telemetry] Could not export metrics | no network");
  networking->ThrowsOnSend = false;

  networking->Answer = {.StatusCode = 503, .Error = NetworkResponseError{"HTTP 503: busy"}};
  for (int i = 0; i < 3; ++i) {
    counter->Add(1);
    StepUntilFlush();
  }
  EXPECT_EQ(
      std::ranges::count(*logger->Lines, "WARN [Telemetry] The collector took no metrics: HTTP 503: busy"),
      1);
}

TEST_F(PlatformTelemetryTest, TheSenderGetsTheCollectorsAnswer) {
  TelemetryServiceClient client(networking, logger);
  const auto taken = client.SendFlush("{}");
  Frame::Step(0.1);
  EXPECT_FALSE(taken.Get().Error);
  networking->Answer = {.StatusCode = 413, .Error = NetworkResponseError{"too large"}};
  const auto refused = client.SendFlush("{}");
  Frame::Step(0.1);
  EXPECT_EQ(refused.Get().StatusCode, 413);
  EXPECT_EQ(refused.Get().Error->Message, "too large");
}

TEST_F(PlatformTelemetryTest, TheNextPlatformExportsWhatTheLastOneLeft) {
  Start({.FlushInterval = 1000, .SamplingRate = 1});
  telemetry->Metrics()->CreateCounter("strokes")->Add(3);
  telemetry.reset();
  EXPECT_TRUE(networking->Requests.empty());
  Start({.FlushInterval = 1000, .SamplingRate = 1});
  StepUntil([&] { return !networking->Requests.empty(); });
  EXPECT_TRUE(Sent()[0].starts_with("strokes")) << Sent()[0];
}

TEST_F(PlatformTelemetryTest, MayEndWhileItExports) {
  Start({.FlushInterval = 1000, .SamplingRate = 1});
  telemetry->Metrics()->CreateCounter("strokes")->Add(3);
  Frame::Step(0.1, 11);
  telemetry.reset();
  Start({.FlushInterval = 1000, .SamplingRate = 1});
  StepUntil([&] { return !networking->Requests.empty(); });
  EXPECT_TRUE(Sent()[0].starts_with("strokes")) << Sent()[0];
}

struct GameMetricsTest : PlatformTelemetryTest {
  logging::Capture quiet;

  GameMetricsTest() { Start({.GameMetrics = {.Enabled = true}}); }
  GameMetrics& Game() { return telemetry->GameMetrics(); }

  // Returns what was recorded since the last call, as lines of "name value {tags}".
  std::string Recorded() {
    std::string text;
    for (const auto& metric : telemetry->Metrics()->GetDirtyMetrics()) {
      const json::Value json = wire::ToJson(metric);
      const bool isCount = json.Contains("sum");
      for (const json::Value& point : json[isCount ? "sum" : "histogram"]["dataPoints"].Items()) {
        text += metric.Name + " " + json::ToText(point[isCount ? "asDouble" : "sum"]);
        for (const json::Value& tag : point["attributes"].Items())
          if (tag["key"].Text().starts_with("my_")) text += " " + tag["value"]["stringValue"].Text();
        text += "\n";
      }
    }
    return text;
  }
};

TEST_F(GameMetricsTest, MeasuresFromStartToEnd) {
  Game().StartTracking("rally", {{"my_a", "start"}, {"my_b", "start"}});
  Game().StartTracking(GameManagedMetric::MatchmakingTime);
  Frame::Step(1.5);
  Game().StartTracking("rally");
  Game().EndTracking("rally", {{"my_b", "end"}});
  Game().EndTracking("rally");
  Game().EndTracking(GameManagedMetric::MatchmakingTime);
  Game().IncrementOccurence("lets");
  EXPECT_EQ(
      Recorded(),
      "orvane.game.rally_ms 1500 start end\norvane.game.matchmaking_time_ms 1500\norvane.game.lets 1\n");
  const std::string prefix = "ERROR [Telemetry] [Game Metrics] Failed to ";
  std::erase_if(*logger->Lines, [](const std::string& line) { return !line.starts_with("ERROR"); });
  EXPECT_EQ(*logger->Lines,
            (std::vector<std::string>{
                prefix + "start tracking metric rally: Metric rally has already started tracking",
                prefix + "end tracking metric rally: Metric rally has not started tracking"}));
}

TEST_F(GameMetricsTest, RecordsStartupExceptionsAndTimeInFront) {
  PlatformManagedMetrics::BeforeSplashScreenTime = 1;
  PlatformManagedMetrics::BeforeSceneLoadTime = 3;
  PlatformManagedMetrics::AfterSceneLoadTime = 7;
  events.ApplicationEnteredForeground();
  events.ApplicationEnteredForeground();  // the second call neither installs hooks nor records anything again
  const auto fail = [] { core::EngineLog::Write(core::LogType::Exception, "boom"); };
  fail();
  Frame::Step(2);
  EXPECT_EQ(Recorded(),
            "orvane.game.exception_count 1\norvane.game.splash_screen_time_ms 2000\n"
            "orvane.game.first_scene_loading_time_ms 4000\n");
  events.ApplicationEnteredBackground();
  fail();
  EXPECT_EQ(Recorded(), "orvane.game.session_time_ms 2000\n");
}

TEST_F(GameMetricsTest, SwitchedOffOnlyTheTimeInFrontIsRecorded) {
  Recorded();
  Game().StartTracking("rally");
  Game().UpdateMetricsOptions({.Enabled = false});
  Game().EndTracking("rally");
  Game().IncrementOccurence("lets");
  core::EngineLog::Write(core::LogType::Exception, "boom");
  Frame::Step(1);
  events.ApplicationEnteredBackground();
  EXPECT_EQ(Recorded(), "orvane.game.session_time_ms 1000\n");
}

}  // namespace
}  // namespace platform
