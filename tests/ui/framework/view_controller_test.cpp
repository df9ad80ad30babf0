/*
 * Checks the chain in which each view controller presents the next, including screens that open,
 * close or end out of turn. Screen logs a sign and its name for the calls it receives, so one
 * string shows which calls came and in what order. The fixture's a, b and c share that log, and
 * TakeLog empties it between steps. Late openings and destruction take effect over frames, which
 * the tests step by hand.
 */
#include "ui/framework/view_controller.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/error.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"

namespace ui {
namespace {

struct Screen : ViewControllerImplementation<CanvasView> {
  Screen(std::string name, std::string& log)
      : ViewControllerImplementation(Canvas::Create(name).GetObject().Add<CanvasView>()),
        name(name),
        log(log) {}
  void Present() override { log += "+" + name; }
  void Dismiss() override { log += "-" + name; }
  void Back() override { log += "<" + name; }
  void OnApplicationFocus(bool) override { log += "f" + name; }
  void Destroy() override {
    // Logged before the base call, so the sign comes ahead of whatever that call sets off.
    log += "!" + name;
    ViewControllerImplementation::Destroy();
  }
  const std::string name;
  std::string& log;
};

struct ViewControllerTest : core::EngineTest {
  std::shared_ptr<Screen> Make(std::string name) { return core::Make<Screen>(std::move(name), log); }
  std::string TakeLog() { return std::exchange(log, {}); }
  // Declared before the screens, which hold a reference to it, so it is built first and destroyed
  // last.
  std::string log;
  std::shared_ptr<Screen> a = Make("a"), b = Make("b"), c = Make("c");
};

TEST_F(ViewControllerTest, PresentsOneAboveTheOther) {
  a->TView().Canvas().depth = 10;
  a->PresentViewController(b);
  b->PresentViewController(c);
  EXPECT_EQ(TakeLog(), "+b+c");
  // Each presented view lies one above its parent: 10, 11, 12.
  EXPECT_EQ(c->TView().GetDepth(), 12);
  // A controller presents one other at a time; the refused call must leave b in place.
  EXPECT_THROW(a->PresentViewController(Make("d")), core::InvalidOperation);
  EXPECT_EQ(a->PresentedViewController(), b);

  // The back key goes to the topmost screen alone.
  a->OnApplicationBackKeyPressed();
  a->OnApplicationFocusInternal(true);  // reaches `a` and the screen on top of it, but not the next one
  EXPECT_EQ(TakeLog(), "<cfafb");

  // Closing b also closes what lies above it, from the top down.
  a->DismissPresentedViewController();
  EXPECT_EQ(TakeLog(), "-c-b");
  EXPECT_FALSE(a->Presenting());
  EXPECT_FALSE(c->Presented());
  EXPECT_EQ(c->TView().GetDepth(), 12);  // its depth if it were shown again

  a->PresentViewController(b);
  b->PresentViewController(c);
  a->DismissPresentedViewController(true);  // callers that wait for one of the screens hear that it has ended
  EXPECT_EQ(TakeLog(), "+b+c-c!c-b!b");
}

TEST_F(ViewControllerTest, AViewShowsWhilePresentedAndEndsWithItsController) {
  const core::Ref<CanvasView> view = &b->TView();
  EXPECT_FALSE(view->GetObject().IsActive());
  a->PresentViewController(b);
  EXPECT_TRUE(view->GetObject().IsActive());
  a->DismissPresentedViewController();
  EXPECT_FALSE(view->GetObject().IsActive());
  b->PresentImplementation();
  // Dropping the last pointer must end the view even though it is showing and was never dismissed.
  b = nullptr;
  core::Frame::Step(0.01, 2);
  EXPECT_FALSE(view);
}

TEST_F(ViewControllerTest, ALateScreenOpensOverTheNearestOpenOne) {
  a->PresentViewController(b);
  b->PresentViewController(c);
  a->DismissPresentedViewController(true);  // also closes c
  b = nullptr;
  core::Frame::Step();
  const auto reward = Make("reward"), another = Make("another");
  // c is closed and b, which presented it, is gone, so a is the nearest open screen. The second
  // request then finds reward on top of a and goes there.
  c->PresentViewController(reward);
  EXPECT_EQ(reward->Parent(), a.get());
  c->PresentViewController(another);
  EXPECT_EQ(another->Parent(), reward.get());

  a->DismissPresentedViewController();
  c->PresentImplementation();  // now shown on its own
  c->PresentViewController(reward);
  EXPECT_EQ(reward->Parent(), c.get());
}

TEST_F(ViewControllerTest, AScreenDestroyedWhileItWaitsToOpenNeverOpens) {
  // Never finishes leaving by itself, so a screen requested through PresentOnTop has to wait until
  // this one is dismissed.
  struct Fading : Screen {
    using Screen::Screen;
    bool IsLeaving() const override { return true; }
  };
  struct Viewless : ViewController {
    ui::View* View() const override { return nullptr; }
    void PresentImplementation() override {}
    void DismissImplementation(bool) override {}
    void Destroy() override {}
  };
  // The dismissal that would let the waiting screen open comes either in the same frame as its
  // destruction or one frame later; in neither case may it appear.
  for (const int framesBetween : {0, 1}) {
    const auto fading = core::Make<Fading>("fading", log);
    const auto waiting = Make("waiting");
    a->PresentViewController(fading);
    a->PresentOnTop(waiting);
    core::Frame::Step();
    waiting->Destroy();
    core::Frame::Step(0.01, framesBetween);
    a->DismissPresentedViewController(true);
    core::Frame::Step(0.01, 2);
    EXPECT_FALSE(a->Presenting()) << framesBetween;
    a->DismissPresentedViewController(true);
  }
  a->PresentViewController(core::Make<Fading>("fading", log));
  const auto viewless = core::Make<Viewless>();
  // Having no view is not the same as having been destroyed: a controller that never had one must
  // still open after its wait.
  a->PresentOnTop(viewless);
  a->DismissPresentedViewController(true);
  core::Frame::Step();
  EXPECT_EQ(a->PresentedViewController(), viewless);
}

TEST_F(ViewControllerTest, AttachedOnesGoWithTheirParent) {
  a->TView().Canvas().depth = 10;
  a->AttachViewController(b, RelativeViewPlacement::Behind, 0.5f);
  // Behind subtracts the distance from the parent's depth: 10 - 0.5 = 9.5.
  EXPECT_EQ(b->TView().GetDepth(), 9.5f);
  a->DettachViewController(*c);  // was never attached
  EXPECT_EQ(TakeLog(), "+b");
  a->DismissImplementation(true);
  // The attached screen is dismissed and destroyed before its parent is dismissed. The parent
  // itself is not destroyed by this call.
  EXPECT_EQ(TakeLog(), "-b!b-a");
  core::Frame::Step();
  EXPECT_EQ(b->View(), nullptr);
}

TEST_F(ViewControllerTest, QueuedOnesShowOneAfterTheOther) {
  struct Queue : ModalViewController<CanvasView> {
    using ModalViewController::ModalViewController;
    void FinishedDisplaying() override { isFinished = true; }
    bool isFinished = false;
  };
  const auto queue = core::Make<Queue>(Canvas::Create("queue").GetObject().Add<CanvasView>());
  a->PresentViewController(queue);
  // The callback runs when b's turn comes, just before b is presented; queueing alone shows
  // nothing.
  queue->EnqueueViewController(b, [this] { log += "?"; });
  queue->EnqueueViewController(c);
  queue->DisplayNext();
  EXPECT_EQ(TakeLog(), "?+b");
  EXPECT_FALSE(c->TView().GetObject().IsActive());
  // The screen on show is dismissed and destroyed before the next one appears.
  queue->DisplayNext();
  EXPECT_EQ(TakeLog(), "-b!b+c");
  // With the queue empty, this closes c, reports the end through FinishedDisplaying and takes the
  // queue itself off a.
  queue->DisplayNext();
  EXPECT_TRUE(queue->isFinished);
  EXPECT_FALSE(a->Presenting());
}

}  // namespace
}  // namespace ui
