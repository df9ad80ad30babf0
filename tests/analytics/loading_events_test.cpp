#include "analytics/reported_events.h"
#include "foundation/client/lumetta/lumetta.h"

namespace analytics {
namespace {

struct LoadingEventsTest : ReportedEvents {};

TEST_F(LoadingEventsTest, LoadingTellsHowLongEachTaskTook) {
  const auto start = [](const char* task) { RudaraAnalytics::TrackTaskStart(task); };
  const auto finish = [](const char* task) { RudaraAnalytics::TrackTaskFinish(task); };
  start("total_time");
  start("pre_load_total_time");
  core::Frame::Step(1);
  finish("pre_load_total_time");
  start("loading_time");
  for (const char* task : {"shop", "clubs", "broken"}) start(task);
  core::Frame::Step(0.5);
  finish("clubs");
  core::Frame::Step(0.5);
  finish("shop");
  finish("loading_time");
  start("post_load_total_time");
  core::Frame::Step(2);

  analytics->LoadingFinished(false, std::array{1000, 2000});
  analytics->LoadingFinished(false, {});  // another loading screen, with no tasks since the last report
  ASSERT_EQ(module->Events.size(), 1u);
  const std::string& event = module->Events[0];
  for (const char* part :
       {R"("total_time_ms":"4000")", R"("pre_load_time_ms":"1000")", R"("load_time_ms":"1000")",
        R"("post_load_time_ms":"2000")", R"({\"shop\":1000,\"clubs\":500})", "[1000,2000]"})
    EXPECT_NE(event.find(part), std::string::npos) << part << " in " << event;
}

TEST_F(LoadingEventsTest, DownloadsThatThePlayerEndedAreNoErrors) {
  const AssetBundleDownload download{.Name = "court", .Progress = 0.999f, .Milliseconds = 1.9};
  analytics->AssetBundleDownloadError(download, "Request aborted");
  analytics->AssetBundleDownloadError(download, "request aborted");
  ASSERT_EQ(module->Events.size(), 2u);
  EXPECT_TRUE(module->Events[0].starts_with("AssetBundleDownloadCancelled"));
  EXPECT_EQ(module->Events[0].find("Error"), std::string::npos);
  EXPECT_NE(module->Events[0].find(R"("Duration":"1","DownloadedBytes":"0","Progress":"99")"),
            std::string::npos);
  EXPECT_TRUE(module->Events[1].starts_with("AssetBundleDownloadError"));
}

TEST_F(LoadingEventsTest, AMatchEndsWithOneSummaryOfHowSmoothlyItRan) {
  const auto shipped = configuration::ShippedConfiguration(core::Folders::Content());
  foundation::Lumetta::Get().Configure(shipped->RemoteConfiguration().LumettaConfiguration);
  const auto enable = [&](bool isEnabled) {
    configuration::RemoteConfiguration remote;
    remote.LumettaConfiguration.Enabled = isEnabled;
    configuration->UpdateRemoteConfiguration(std::move(remote));
  };
  const auto play = [&] {
    analytics->StartMarker("Tour1");
    core::Frame::Step(1.0 / 60, 200);
    analytics->StopMarker("Tour1");
    analytics->SendTechnicalPerformanceTrackingData({{"QualityTempered", "False"}});
  };
  enable(false);  // by operators, while the game goes on measuring
  play();
  enable(true);
  analytics->SendTechnicalPerformanceTrackingData({});
  EXPECT_TRUE(module->Events.empty());

  play();
  analytics->SendTechnicalPerformanceTrackingData({});
  ASSERT_EQ(module->Events.size(), 1u);
  const std::string& event = module->Events[0];
  int keys = 0;
  for (size_t at = 0; (at = event.find("Tour1_", at)) != std::string::npos; ++at) ++keys;
  EXPECT_EQ(keys, 51) << event;
  for (const char* part : {"Tour1_FrameTimeLogger_Med", "SlowSessionPercentile", "QualityTempered"})
    EXPECT_NE(event.find(part), std::string::npos) << part << " in " << event;
}

}  // namespace
}  // namespace analytics
