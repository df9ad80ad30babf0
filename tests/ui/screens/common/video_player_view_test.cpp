/*
 * Plays a video from the backend's object storage and again from a saved copy, then checks what
 * happens when there is none to play. Each video screen is presented on the same ground screen and
 * is watched until it closes by itself. Flags gather what was seen in between, because pictures
 * and buttons may be there for a few frames only. A separate test picks replacement images by
 * language and needs no backend.
 */
#include "ui/screens/common/video_player_view.h"

#include "assets/bundles/library_test.h"
#include "engine/core/environment.h"
#include "engine/core/scene.h"
#include "engine/ui/driver.h"
#include "engine/ui/image.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct VideoPlayerViewTest : assets::LibraryTest {};

TEST_F(VideoPlayerViewTest, PlaysOnceAndKeepsACopyForTimesWithoutTheStorage) {
  std::filesystem::create_directories(content / "videos");
  core::ReplaceFile(content / "videos/rally.mp4",
                    core::ReadFile("tests/engine/video/red_then_blue.mp4").value());
  Publish();
  const auto services = SampleServices();
  core::Environment::Set("objectStorage", {"127.0.0.1", backend->ObjectStoragePort()});
  const auto ground = core::Make<GenericPopupViewController>();
  services->Wireframe->PresentViewController(ground);
  // The first round loads from the storage and, being cacheable, leaves a copy. The second stops
  // the backend before its screen is created, so only that copy can supply the picture.
  for (const bool hasStorage : {true, false}) {
    if (!hasStorage) StopBackend();
    const auto screen = CreateVideoPlayerViewController(
        services, {.FilePath = "welcome", .FileName = "first.mp4", .Skippable = false, .Cacheable = true});
    bool hasClosed = false, hasShown = false;
    const core::Connection closing = screen->Closed.Add([&] { hasClosed = true; });
    ground->PresentViewController(screen);
    Driver t;
    EXPECT_FALSE(t.Shown("Skip"));
    EXPECT_TRUE(Until([&] {
      // One image with a texture in one of the polled frames is enough, so the flag is never taken
      // back.
      for (const Image* image : core::Scene::FindAll<Image>()) hasShown |= image->texture != nullptr;
      return hasClosed;
    }));
    EXPECT_TRUE(hasShown);
  }

  // If the video can't be loaded, the screen below stays visible.
  const auto missing =
      CreateVideoPlayerViewController(services, {.FilePath = "welcome", .FileName = "no.mp4"});
  bool hasClosed = false, hasCovered = false;
  const core::Connection closing = missing->Closed.Add([&] { hasClosed = true; });
  // The backend has been stopped since the second round, so a video without a saved copy can't be
  // loaded.
  ground->PresentViewController(missing);
  Driver t;
  EXPECT_TRUE(Until([&] {
    // Even a short appearance of Skip counts as covering the screen below.
    hasCovered |= t.Shown("Skip");
    return hasClosed;
  }));
  EXPECT_FALSE(hasCovered);
  services->Wireframe->Destroy();
}

TEST(RemoteVideo, ThePictureInItsPlaceMayDifferByLanguage) {
  const RemoteVideo everywhere{.ReplacementImages = {{"", "racket"}, {"es", "raqueta"}}},
      spanish{.ReplacementImages = {{"es", "raqueta"}}};
  // English has no image of its own in either list: `everywhere` falls back to the racket,
  // `spanish` has nothing to fall back to.
  const std::tuple<const char*, std::string, std::string> cases[] = {{"en", "racket", ""},
                                                                     {"es", "raqueta", "raqueta"}};
  for (const auto& [language, image, spanishImage] : cases) {
    Localization::SetPreferredLanguageAsync(language).Forget();
    EXPECT_EQ(everywhere.ReplacementImage(), image);
    EXPECT_EQ(spanish.ReplacementImage(), spanishImage);
  }
  Localization::Reset();
}

}  // namespace
}  // namespace ui
