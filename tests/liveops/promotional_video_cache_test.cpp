#include "liveops/promotional_video_cache.h"

#include "configuration/remote_configuration.h"
#include "engine/core/environment.h"
#include "engine/core/log.h"
#include "metagame/model/player/lifetime_events.h"
#include "ui/screens/mainhub/online_hub_test.h"

namespace liveops {
namespace {

struct PromotionalVideoCacheTest : ui::OnlineHubTest {
  PromotionalVideoCacheTest() {
    core::Environment::Set("objectStorage", {"127.0.0.1", backend->ObjectStoragePort()});
    Store("videos/promotional/season.mp4", core::ReadFile("tests/engine/video/red_then_blue.mp4").value());
    services->PromotionalVideoCache = video;
  }
  ~PromotionalVideoCacheTest() override { core::Environment::Set("objectStorage", before); }

  const core::Environment::Address before = core::Environment::At("objectStorage");
  const std::shared_ptr<PromotionalVideoCache> video = std::make_shared<PromotionalVideoCache>(
      services->Configuration->RemoteConfiguration().PromotionalVideoSegmentation,
      std::make_shared<metagame::LifetimeEvents>());
};

TEST_F(PromotionalVideoCacheTest, GreetsEachPlayerOfItsSegmentOnce) {
  Load();
  ComeHome();
  const ui::MainHubPresentRequestPool& popups = *hub->Context()->Popups;
  for (const auto& [tour, hasShop] : {std::pair(1, true), std::pair(2, false)}) {
    video->ApplySegmentationRules(tour, hasShop);
    EXPECT_FALSE(video->HasVideoAvailable()) << tour;
  }
  const auto remote = configuration::RemoteConfiguration::FromJson(json::Parse(R"({
      "PromotionalVideoSegmentation": {"b": {"VideoConfiguration": {"VideoKey": "b.mp4"}},
                                       "a": {"VideoConfiguration": {"VideoKey": "a.mp4"}}}})"));
  PromotionalVideoCache two(remote.PromotionalVideoSegmentation, nullptr);
  const logging::Capture log;  // keeps quiet about both videos, which aren't stored
  two.ApplySegmentationRules(2, true);
  EXPECT_TRUE(two.VideoLocation().ends_with("b.mp4")) << "the operators' order counts";

  video->ApplySegmentationRules(2, true);
  ASSERT_TRUE(Until([&] { return popups.ShouldShowPopupTrigger(ui::MainHubTrigger::PromotionalVideo); }));
  ComeHomeTo(ui::MainHubTrigger::PromotionalVideo);
  EXPECT_TRUE(t.Shown("VideoPlayerView"));
  EXPECT_TRUE(Until([&] { return finished > 0; }));
  EXPECT_FALSE(t.Shown("VideoPlayerView"));
  EXPECT_FALSE(hub->Context()->Popups->Present(ui::MainHubTrigger::PromotionalVideo));
}

}  // namespace
}  // namespace liveops
