#include "ui/screens/common/loading_screen.h"

#include "assets/bundles/library_test.h"
#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "engine/ui/text.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/common/basic_view_controller_factory.h"

namespace ui {
namespace {

struct LoadingScreenTest : core::EngineTest {
  ~LoadingScreenTest() override { Localization::Reset(); }
};

TEST_F(LoadingScreenTest, HintsChangeSoonerWithTheNewCalibration) {
  using configuration::LoadingScreenTest;
  Localization::SetPreferredLanguageAsync("en").Forget();
  const std::pair<std::optional<LoadingScreenTest>, int> cases[] = {
      {std::nullopt, 2},
      {LoadingScreenTest::ControlGroup, 2},
      {LoadingScreenTest::ExistentLoadingBarWithNewCalibration, 4}};
  for (const auto& [test, hints] : cases) {
    const auto visited = std::make_shared<metagame::MetagameViewNavigationCache>();
    const auto wireframe = core::Make<SceneWireframe>(
        std::make_shared<BasicViewControllerFactory>(nullptr, nullptr, test, visited),
        std::make_shared<foundation::TaskBarrierFactory>());
    wireframe->Start(std::make_shared<LoadProgressMap>());
    wireframe->PresentLoadingView("test");
    EXPECT_EQ(visited->CurrentViewPresented(), "LoadingView");
    Driver t;
    std::set<std::string> seen;
    for (double time = 0; time < 9; time += 0.5) {
      t.Step(0.5);
      seen.insert(t.Read("LoadingView/Hint"));
    }
    EXPECT_EQ(int(seen.size()), hints);
    wireframe->Destroy();
  }
}

// A newcomer's first lesson loads while the game's own loading screen still shows.
TEST_F(LoadingScreenTest, ALoadingScreenOverAnotherContinuesItsBar) {
  const auto game = core::Make<LoadingViewController>(nullptr, nullptr);
  game->PresentImplementation();
  game->TView().ForceCompletion([] {}, 1);
  Driver t;
  t.Step(0.5);
  const std::string reached = t.Read("LoadingView/bar");
  EXPECT_NE(reached, "0%");
  const auto match = core::Make<LoadingViewController>(nullptr, nullptr);
  match->PresentImplementation();
  game->Destroy();
  t.Step(0.1);
  EXPECT_EQ(t.Read("LoadingView/bar"), reached);
}

// A client whose operators have no picture of their own for loading screens.
struct LoadingWithoutPictureTest : assets::LibraryTest {};

TEST_F(LoadingWithoutPictureTest, TheBarAndTheHintsShowAnyway) {
  const logging::Capture log;
  const auto wireframe =
      core::Make<SceneWireframe>(std::make_shared<BasicViewControllerFactory>(Start(false)),
                                 std::make_shared<foundation::TaskBarrierFactory>());
  wireframe->Start(std::make_shared<LoadProgressMap>());
  wireframe->PresentLoadingView("test");
  Driver t;
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("LoadingView/Hint"));
  wireframe->Destroy();
}

}  // namespace
}  // namespace ui
