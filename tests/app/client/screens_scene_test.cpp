#include "app/client/screens_scene.h"

#include "engine/core/engine_test.h"
#include "engine/core/error.h"
#include "engine/core/folders.h"
#include "engine/render/screen.h"
#include "engine/ui/driver.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"

namespace app {
namespace {

struct ScreensSceneTest : core::EngineTest {
  ScreensSceneTest() {
    ui::art::ProvideIcons();
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    render::Screen::SetResolution(1125, 2436);
  }
  ~ScreensSceneTest() override { ui::Localization::Reset(); }
};

TEST_F(ScreensSceneTest, OneFollowsTheOther) {
  EXPECT_THROW(ScreensScene(json::Parse(R"({"player": "seasoned_player", "screens": ["Nothing"]})")),
               core::Argument);
  ui::Driver t;
  const auto scene = core::Make<ScreensScene>(
      json::ParseFile(core::Folders::Content() / "scenes" / "LeagueChangeScene.json"));
  t.Click("LeagueRankingPopupView/Continue");
  t.Until([&] { return t.Shown("LeagueDivisionsPopupView"); });
  t.Press(input::Key::Space);
  t.Step(1);
  EXPECT_TRUE(t.Shown("LeagueDivisionsPopupView"));
}

}  // namespace
}  // namespace app
