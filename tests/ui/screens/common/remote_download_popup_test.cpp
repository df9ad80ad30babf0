/*
 * Takes one bundle download behind a popup through being given up, failing, being tried again and
 * being found already there. Each call of `fetch` starts a new download on the same screen, and
 * its task tells whether the bundle arrived. The published file is damaged on disk first and made
 * whole later, which decides how a download ends.
 */
#include "ui/screens/common/remote_download_popup.h"

#include "assets/bundles/library_test.h"
#include "engine/core/scene.h"
#include "engine/ui/driver.h"
#include "engine/ui/text.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using RemoteDownloadPopupTest = assets::LibraryTest;

TEST_F(RemoteDownloadPopupTest, TriesAgainAndEndsWithItsDownload) {
  Publish();
  const auto library = Start();
  const auto file = Published("lakeassetbundle.unity3d");
  const std::string whole = *core::ReadFile(file);
  // Without its first byte the file isn't what was published, so downloads fail until `whole` is
  // written back.
  core::ReplaceFile(file, whole.substr(1));
  const auto services = SampleServices();
  const auto screen = core::Make<GenericPopupViewController>();
  services->Wireframe->PresentViewController(screen);
  const auto fetch = [&](WhileDownloading choice = WhileDownloading::Cancel) {
    return DownloadBehindPopup(
        screen.get(), core::Make<assets::Downloader>(std::array<std::string, 1>{"lakeassetbundle"}, library),
        {.Failure = {"The lake is dry", {}}}, choice);
  };
  Driver t;

  // With Wait the popup has no Close button at first; it appears only after a while, and using it
  // ends the task with false.
  const core::Task<bool> needed = fetch(WhileDownloading::Wait);
  EXPECT_FALSE(t.Shown("RemoteDownloadPopupView/Close"));
  ASSERT_TRUE(Until([&] { return t.Shown("RemoteDownloadPopupView/Close"); })) << "the player is locked in";
  t.Step(1);
  t.Click("RemoteDownloadPopupView/Close");
  EXPECT_FALSE(Wait(needed));
  ASSERT_TRUE(Until([&] { return !screen->Presenting(); }));
  // Forgets what the first download left, so that the four failures awaited below belong to the
  // second.
  failures.clear();

  const core::Task<bool> download = fetch();
  ASSERT_TRUE(screen->Presenting());
  EXPECT_TRUE(Until([&] { return failures.size() == 4; }));
  core::Frame::Step(0.1, 10);
  const auto texts = core::Scene::FindAll<Text>();
  EXPECT_TRUE(
      std::ranges::any_of(texts, [](const Text* text) { return text->GetText() == "The lake is dry"; }));
  core::ReplaceFile(file, whole);
  t.Click("Retry");
  EXPECT_TRUE(Wait(download));
  EXPECT_TRUE(Until([&] { return !screen->Presenting(); }));
  EXPECT_TRUE(Wait(fetch()));
  EXPECT_FALSE(screen->Presenting());  // already downloaded
  services->Wireframe->Destroy();
}

}  // namespace
}  // namespace ui
