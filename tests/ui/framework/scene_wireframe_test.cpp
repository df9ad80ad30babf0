/*
 * Checks how a SceneWireframe opens and closes screens, runs the loading screen and shows short
 * messages, with fakes in place of real screens. Screens is the factory given to the wireframe; it
 * keeps the latest loading screen and collects message texts for the tests to read. Callbacks made
 * by Say append to a log, so one string shows both what ran and in which order.
 */
#include "ui/framework/scene_wireframe.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"

namespace ui {
namespace {

CanvasView& MakeView(std::string name) {
  return Canvas::Create(std::move(name)).GetObject().Add<CanvasView>();
}

struct LoadingScreen : ViewControllerImplementation<CanvasView>, ILoadingViewController {
  LoadingScreen() : ViewControllerImplementation(MakeView("loading")) {}
  ViewController& Controller() override { return *this; }
  void SetupLoadProgress(std::shared_ptr<ILoadProgress> loadProgress) override { progress = loadProgress; }
  void SetupProgressMessage(const std::string&) override {}
  // Only stored, so that a test decides when the bar has filled up by calling complete itself.
  void ForceCompletion(std::function<void()> callback) override { complete = std::move(callback); }
  std::shared_ptr<ILoadProgress> progress;
  std::function<void()> complete;
};

struct Screens : IBasicViewControllerFactory {
  CanvasView& CreateWindow() override { return MakeView("window"); }
  std::shared_ptr<ILoadingViewController> CreateLoadingViewController() override {
    return loading = core::Make<LoadingScreen>();
  }
  struct Message : IShortLivedMessageViewController {
    explicit Message(std::string& shown) : shown(shown) {}
    void Setup(const std::string& message, std::function<void()>) override { shown += message; }
    // Refers to the text in Screens, so a message must not outlive its factory.
    std::string& shown;
  };
  std::shared_ptr<IShortLivedMessageViewController> CreateShortLivedMessage() override {
    return std::make_shared<Message>(messages);
  }
  std::shared_ptr<IShortLivedMessageViewController> CreateUIShortLivedMessage() override {
    return std::make_shared<Message>(messages);
  }
  std::shared_ptr<LoadingScreen> loading;
  std::string messages;
};

struct SceneWireframeTest : core::EngineTest {
  // Declared before the wireframe, whose initializer uses it.
  std::shared_ptr<Screens> screens = std::make_shared<Screens>();
  SceneWireframe wireframe{screens, std::make_shared<foundation::TaskBarrierFactory>()};
  std::string log;
  std::function<void()> Say(const char* what) {
    return [this, what] { log += what; };
  }
};

TEST_F(SceneWireframeTest, TheLoadingScreenStaysUntilAllAreDone) {
  // Starting leaves two parts pending, "starting" and "metagame". The bar is asked to complete
  // only after both have been dismissed.
  wireframe.Start(std::make_shared<LoadProgressMap>());
  const core::Connection gone = wireframe.DismissedLoading.Add(Say("gone "));
  wireframe.DismissLoading("starting", Say("a "));
  EXPECT_FALSE(screens->loading->complete);
  wireframe.DismissLoading("metagame", Say("b "));
  ASSERT_TRUE(screens->loading->complete);

  // Another part begins to load while the bar is filling up.
  wireframe.PresentLoadingView("match");
  // This completion arrives while "match" is still pending, so it must neither close the screen
  // nor run the waiting callbacks; they are kept for the next one.
  screens->loading->complete();
  EXPECT_EQ(log, "");
  wireframe.DismissLoading("match");
  screens->loading->complete();
  // DismissedLoading is raised first, then the callbacks run in the order in which they were
  // given.
  EXPECT_EQ(log, "gone a b ");
  EXPECT_EQ(wireframe.CurrentViewController(), nullptr);

  // Nothing is pending under this name, so there is nothing to wait for and the callback runs
  // immediately.
  wireframe.DismissLoading("unknown", Say("at once"));
  EXPECT_EQ(log, "gone a b at once");
}

TEST_F(SceneWireframeTest, ALateScreenOpensWhereTheBackKeyReachesIt) {
  struct Screen : ViewControllerImplementation<CanvasView> {
    Screen() : ViewControllerImplementation(MakeView("screen")) {}
    void Back() override { wasLeft = true; }
    bool wasLeft = false;
  };
  const auto hub = core::Make<Screen>(), popup = core::Make<Screen>(), match = core::Make<Screen>();
  const auto reward = core::Make<Screen>(), another = core::Make<Screen>();
  wireframe.PresentViewController(hub);
  hub->PresentViewController(popup);
  // From here on, hub and popup are no longer where new screens open. Their late requests go to
  // the top of what is showing: reward over match, then another over reward.
  wireframe.PresentViewController(match);

  popup->PresentViewController(reward);
  hub->PresentViewController(another);
  EXPECT_EQ(reward->Parent(), match.get());
  EXPECT_EQ(another->Parent(), reward.get());
  // The key is given to the bottom of the chain and must be passed up to its topmost screen.
  wireframe.CurrentViewController()->OnApplicationBackKeyPressed();
  EXPECT_TRUE(another->wasLeft);
}

// Screens live until the end of the frame, and may still report that their requests have failed.
TEST_F(SceneWireframeTest, SaysNothingOnceItHasEnded) {
  wireframe.ShowMessage("before ");
  // Messages are silenced at once, not only when the frame has ended.
  wireframe.Destroy();
  wireframe.ShowMessage("in the same frame");
  core::Frame::Step(0.02);
  wireframe.ShowUIMessage("later");
  EXPECT_EQ(screens->messages, "before ");
}

// Ending a screen often opens the next one, such as the prize after a tournament's last standings. When the
// program ends, screens opened in this way must end, too.
TEST_F(SceneWireframeTest, ScreensThatOpenWhileItEndsEndWithIt) {
  struct Screen : ViewControllerImplementation<CanvasView> {
    Screen() : ViewControllerImplementation(MakeView("screen")) {}
    void Destroy() override {
      ViewControllerImplementation::Destroy();
      // Destroy may be called more than once. The flag is set before the event is raised, so a
      // handler that leads back here cannot raise it again.
      if (!std::exchange(hasClosed, true)) Closed.Raise();
    }
    core::Event<> Closed;
    bool hasClosed = false;
  };
  const auto hub = core::Make<Screen>(), standings = core::Make<Screen>();
  const auto prize = core::Make<Screen>(), bag = core::Make<Screen>();
  const core::Connection toPrize = standings->Closed.Add([&] { hub->PresentOnTop(prize); });
  const core::Connection toBag = prize->Closed.Add([&] { standings->PresentViewController(bag); });
  wireframe.PresentViewController(hub);
  hub->PresentViewController(standings);
  // Ending standings puts prize on hub, and ending prize makes the already closed standings
  // present bag. Clearing only the screens that were open at the start would leave these two
  // behind.
  wireframe.Destroy();
  EXPECT_TRUE(prize->hasClosed);
  EXPECT_TRUE(bag->hasClosed);
}

TEST_F(SceneWireframeTest, LoadingProgressIsWeightedAndSmoothed) {
  // Ignored without a loading view.
  wireframe.AddLoadProgress(std::make_shared<CompletedLoadProgress>("early"), 1);
  EXPECT_EQ(wireframe.LoadProgressMap(), nullptr);
  wireframe.PresentLoadingView("a");
  wireframe.AddLoadProgress(std::make_shared<CompletedLoadProgress>("one"), 1);
  wireframe.AddLoadProgress(std::make_shared<ZeroLoadProgress>("two"), 3);
  // The weighted mean: (1 * 1 + 3 * 0) / (1 + 3) = 0.25.
  EXPECT_EQ(screens->loading->progress->LoadProgress(), 0.25f);
  // The entry to replace is found by its name, "two"; with both parts complete the total is 1.
  wireframe.ReplaceLoadProgress(std::make_shared<CompletedLoadProgress>("two"));
  EXPECT_EQ(screens->loading->progress->LoadProgress(), 1);

  SmoothProgress smooth("bar", 0.5f, 0.1f);
  // Divided by 0.99, the shown values are 0.5, 0.55, 0.8 and 1. The bar begins at 0.5 with nothing
  // loaded, stands a little higher while the real progress is still behind, and equals it once it
  // is ahead. The factor keeps it just short of full.
  for (const auto& [real, shown] : {std::pair(0.f, 0.495f), {0.3f, 0.5445f}, {0.8f, 0.792f}, {1.f, 0.99f}}) {
    smooth.Progress = std::make_shared<LoadProgressCallback>("", [real = real] { return real; });
    EXPECT_NEAR(smooth.LoadProgress(), shown, 1e-5f);
  }
}

}  // namespace
}  // namespace ui
