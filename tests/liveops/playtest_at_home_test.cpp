#include "backend/http/object_storage_files.h"
#include "engine/render/device.h"
#include "metagame/online_platform.h"
#include "platform/playtest/playtest_manager.h"
#include "ui/screens/mainhub/online_hub_test.h"

namespace liveops {
namespace {

struct PlaytestAtHomeTest : ui::OnlineHubTest {};

// Uses the experiment that comes with the game.
TEST_F(PlaytestAtHomeTest, SwipesOverTheHomeScreenAreOnFilm) {
  ComeHome();  // must come first, or the experiments' answer could arrive while the screen is being built
  platform::OrvanePlatform::ResetState();  // replaces the platform of `services`
  const metagame::OnlinePlatform device(*backend, *me, [](platform::OrvanePlatformBuilder& builder) {
    builder.WithAnalytics("", {}).WithPlaytest();
  });
  bool isFilming = false;
  const core::Connection started = device->Playtest->OnStart.Add([&] { isFilming = true; });
  ASSERT_TRUE(Until([&] {
    if (!isFilming) device->Analytics->SendEvent("PressedPlayOnMain");
    return isFilming;
  }));

  const render::Device graphics({.title = "test"});
  const core::Connection drawing = render::Screen::Start();
  const core::Vector2 screen = input::Input::ScreenSize();
  constexpr double secondsEach = 1;  // long frames, so that few need to be drawn
  std::vector<core::Vector2> fingers;
  for (int i = 0; i < 25; ++i) {
    const int step = i % 5;
    const core::Vector2 finger{0.2f + 0.15f * float(step), 0.3f + 0.015f * float(i)};
    const auto phase = step == 0   ? input::TouchPhase::Began
                       : step == 4 ? input::TouchPhase::Ended
                                   : input::TouchPhase::Moved;
    input::Input::ReportTouch(0, phase, {finger.x * screen.x, finger.y * screen.y});
    fingers.push_back(finger);
    core::Frame::Step(secondsEach);
  }
  const auto data = core::Folders::Data() / "backend";
  device->Analytics->SendEvent("MatchFinished");
  const backend::ObjectStorageFiles storage(data / "objects");
  std::optional<std::string> timeline;
  std::filesystem::create_directories(data / "playtest" / "first-match");
  ASSERT_TRUE(Until([&] {
    for (const auto& file : std::filesystem::directory_iterator(data / "playtest" / "first-match"))
      timeline = storage.Read("playtest/first-match/" + file.path().stem().string() + "/metadata.json");
    return timeline.has_value();
  }));
  const json::Value frames = json::Parse(*timeline)["data"];
  size_t next = 0;
  for (const json::Value& frame : frames.Items()) {
    if (!frame.Contains("touches")) continue;
    const json::Value place = frame["touches"][0]["NormalizedPosition"];
    ASSERT_LT(next, fingers.size());
    EXPECT_NEAR(place["x"].Real(), fingers[next].x, 0.01);
    EXPECT_NEAR(place["y"].Real(), fingers[next].y, 0.01);
    ++next;
  }
  EXPECT_EQ(next, fingers.size());
}

}  // namespace
}  // namespace liveops
