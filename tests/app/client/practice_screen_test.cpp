#include <gtest/gtest.h>

#include "app/client/client_test.h"
#include "assets/factories/tour_assets.h"
#include "engine/core/scene_object.h"
#include "engine/render/light.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "foundation/tasks/task_barrier.h"
#include "match/assembly/client/match_analytics.h"
#include "match/assembly/loops/game_loop.h"
#include "match/model/contexts.h"
#include "metagame/caches/view_navigation_cache.h"
#include "presentation/characters/character_light_toggle.h"
#include "presentation/effects/arena.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "ui/screens/common/basic_view_controller_factory.h"

namespace app {
namespace {

using Screen = presentation::GameplayBasicViewController;

struct PracticeScreenTest : ClientTest {
  struct Told final : match::IMatchAnalytics, metagame::IMetagameViewNavigationCache {
    void StartMarker(const std::string& marker) override { log += "start " + marker + ", "; }
    void StopMarker(const std::string& marker) override { log += "stop " + marker + ", "; }
    void SendTechnicalPerformanceTrackingData() override { log += "performance, "; }
    void TrainingCampInterruptedOnApplicationPause() override { log += "interrupted, "; }
    void RegisterVisitedView(const std::string& name) override { log += name + ", "; }
    std::string log;
  };
  static std::shared_ptr<match::GameLoop> CreateLoop() {
    const auto nothing = std::make_shared<ecs::Feature>();
    return std::make_shared<match::GameLoop>(std::make_shared<match::RudaraContexts>(1, 7), nothing, nothing,
                                             nothing, nothing, nullptr);
  }

  ui::Driver t;
  core::SceneObject& arena = presentation::CreateArena({}, match::TerrainType::Hard);
  const std::shared_ptr<Told> told = std::make_shared<Told>();
  const std::shared_ptr<match::GameLoop> loop = CreateLoop();
  const std::shared_ptr<ui::SceneWireframe> wireframe = core::Make<ui::SceneWireframe>(
      std::make_shared<ui::BasicViewControllerFactory>(), std::make_shared<foundation::TaskBarrierFactory>());
  const std::shared_ptr<Screen> screen = core::Make<Screen>(
      presentation::GameplayBasicView::Create(), Screen::Dependencies{.GameLoop = loop,
                                                                      .SceneWireframe = wireframe,
                                                                      .Analytics = told,
                                                                      .Arena = &arena,
                                                                      .ViewNavigationCache = told});
};

TEST_F(PracticeScreenTest, PracticeRunsWhileItsScreenIsPresented) {
  arena.Get<presentation::CharacterLightToggle>()->ToggleToMenuLight();
  const auto isLitForPlay = [&] {
    return arena.GetTransform().Find("Sun")->GetObject().Get<render::Light>()->IsEnabled();
  };
  EXPECT_FALSE(isLitForPlay());
  wireframe->PresentLoadingView("loading");
  bool isDestroyed = false;
  screen->SetDestroyObjectsCallback([&] { isDestroyed = true; });
  screen->SetLumettaMarker("practice");
  wireframe->PresentViewController(screen);
  t.Step(1);
  EXPECT_TRUE(isLitForPlay());
  EXPECT_TRUE(loop->IsRunning());
  EXPECT_EQ(wireframe->CurrentViewController(), screen.get());

  std::vector<bool> pauses;
  screen->SetOnApplicationPauseCallback([&](bool pause) { pauses.push_back(pause); });
  wireframe->OnApplicationPause(true);
  wireframe->OnApplicationPause(false);
  EXPECT_EQ(pauses, (std::vector{true, false}));

  wireframe->Destroy();
  EXPECT_TRUE(isDestroyed);
  EXPECT_FALSE(loop->IsRunning());
  EXPECT_EQ(told->log, "GameplayBasicView, start practice, interrupted, stop practice, performance, ");
}

TEST_F(PracticeScreenTest, TheBackKeyGoesToWhatLiesOverIt) {
  struct Panel final : ui::ViewControllerImplementation<ui::CanvasView> {
    using ViewControllerImplementation::ViewControllerImplementation;
    void Back() override { ++backs; }
    int backs = 0;
  };
  const auto panel = [] {
    return core::Make<Panel>(ui::Canvas::Create("Panel").GetObject().Add<ui::CanvasView>());
  };
  int left = 0;
  const core::Connection leaving = screen->OnBackClicked.Add([&] { ++left; });
  screen->OnApplicationBackKeyPressed();
  EXPECT_EQ(left, 1);
  const auto beside = panel(), gone = panel(), over = panel(), top = panel();
  for (const auto& attached : {beside, gone})
    screen->AttachViewController(attached, ui::RelativeViewPlacement::Above);
  gone->View()->GetObject().DestroyNow();
  screen->OnApplicationBackKeyPressed();
  screen->PresentViewController(over);
  over->PresentViewController(top);
  screen->OnApplicationBackKeyPressed();
  EXPECT_EQ(left, 1);
  EXPECT_EQ((std::array{beside->backs, gone->backs, over->backs, top->backs}), (std::array{1, 0, 0, 1}));
}

}  // namespace
}  // namespace app
