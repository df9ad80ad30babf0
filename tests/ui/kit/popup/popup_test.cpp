#include "ui/kit/popup/popup.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/enclosures.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/popup/cross_promo.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

struct GiftView : PopupView {
  core::Event<> Opened;
  static GiftView& Create() {
    auto& view = PopupView::Create<GiftView>("GiftView", "gift_title", 900);
    auto& open = theme::CreateButton<AnimatedButton>(view.Panel(), "OPEN");
    open.GetObject().name = "Open";
    open.Clicked.Add<&GiftView::Opened>(&view);
    return view;
  }
};

struct Gift : PopupViewController<GiftView> {
  explicit Gift(std::string& log) : PopupViewController(GiftView::Create()), log(log) {
    TView().Opened.Add<&Gift::OnOpened>(this);
  }
  void OnOpened() {
    log += "o";
    Close([&log = log, self = core::Ref<Gift>(this)] { log += self ? "!" : "gone!"; });
  }
  std::string& log;
};

struct PopupTest : core::EngineTest {
  struct Screen : ViewControllerImplementation<CanvasView> {
    Screen() : ViewControllerImplementation(Canvas::Create("Screen").GetObject().Add<CanvasView>()) {}
  };
  PopupTest() { screen->PresentImplementation(); }

  std::shared_ptr<Gift> Show() {
    const auto gift = core::Make<Gift>(log);
    closing = gift->Closed.Add([this] { log += "c"; });
    screen->PresentViewController(gift);
    return gift;
  }
  static void Pass(double seconds) { core::Frame::Step(0.01, int(seconds / 0.01)); }
  std::string TakeLog() { return std::exchange(log, {}); }

  std::string log;
  core::Connection closing;
  const std::shared_ptr<Screen> screen = core::Make<Screen>();
  Driver t;
};

TEST_F(PopupTest, EntersLeavesAndActsOnce) {
  Show();
  Pass(0.25);
  EXPECT_TRUE(Pointers::IsBlocked());  // the popup is still appearing
  Pass(0.1);
  EXPECT_FALSE(Pointers::IsBlocked());
  t.Click("GiftView/Open");
  EXPECT_TRUE(Pointers::IsBlocked());
  t.Get<AnimatedButton>("GiftView/Open").SimulateClick();
  EXPECT_EQ(TakeLog(), "o");
  screen->OnApplicationBackKeyPressed();
  Pass(0.2);
  EXPECT_EQ(TakeLog(), "c!");
  EXPECT_FALSE(t.Shown("GiftView"));
  EXPECT_FALSE(screen->Presenting());
}

TEST_F(PopupTest, BackKeyAndCloseButtonEndIt) {
  const std::function<void()> closes[] = {[&] { screen->OnApplicationBackKeyPressed(); },
                                          [&] { t.Click("GiftView/Close"); }};
  for (const auto& close : closes) {
    Show();
    close();
    Pass(0.2);
    EXPECT_EQ(TakeLog(), "c");
    EXPECT_FALSE(screen->Presenting());
  }
}

TEST_F(PopupTest, APopupThatIsHeldOpenIsClosedOnlyByItsOwnCode) {
  const core::CompletionSource<> answer, next;
  const auto gift = Show();
  gift->HoldOpen(answer.GetTask());
  const auto tryToLeave = [&] {
    t.Click("GiftView/Close");
    screen->OnApplicationBackKeyPressed();
    Pass(0.2);
  };
  tryToLeave();
  EXPECT_TRUE(t.Shown("GiftView"));
  answer.Fail(core::InvalidOperation("refused"));
  tryToLeave();
  EXPECT_FALSE(t.Shown("GiftView"));

  Show()->HoldOpen(next.GetTask());
  t.Click("GiftView/Open");
  Pass(0.2);
  EXPECT_FALSE(t.Shown("GiftView"));
}

// A purchase begun with the popup's button goes on, even if the popup is closed.
TEST_F(PopupTest, EndedFromOutsideItStillCallsBack) {
  const std::function<void()> ends[] = {[&] { screen->DismissPresentedViewController(true); },
                                        [&] { screen->DismissPresentedViewController(); }};
  for (const auto& end : ends) {
    const std::weak_ptr<Gift> gift = Show();
    t.Click("GiftView/Open");
    end();
    Pass(0.2);
    EXPECT_NE(TakeLog().find('!'), std::string::npos);
    EXPECT_TRUE(gift.expired());
    EXPECT_FALSE(Pointers::IsBlocked());
  }
}

TEST_F(PopupTest, WhatIsPresentedWhileItLeavesFollowsIt) {
  for (const bool onPopup : {true, false}) {
    const auto gift = Show();
    gift->Close();
    const auto reward = core::Make<Screen>();
    (onPopup ? static_cast<ViewController&>(*gift) : *screen).PresentViewController(reward);
    EXPECT_FALSE(reward->Presented());
    Pass(0.2);
    EXPECT_EQ(reward->Parent(), screen.get());
    screen->DismissPresentedViewController(true);
  }
}

TEST_F(PopupTest, InArabicItIsAMirrorImage) {
  const auto besideMiddle = [] { return GiftView::Create().CloseButton().GetTransform().Position().x; };
  const float inEnglish = besideMiddle();
  Localization::SetPreferredLanguageAsync("ar").Forget();
  const float inArabic = besideMiddle();
  Localization::Reset();
  EXPECT_GT(inEnglish, 100);
  EXPECT_FLOAT_EQ(inArabic, -inEnglish);
}

TEST_F(PopupTest, TheNextOneMayFollowAtOnce) {
  const auto gift = Show();
  gift->Close([&] { Show(); });
  Pass(0.2);
  EXPECT_TRUE(screen->Presenting());
  EXPECT_NE(screen->PresentedViewController(), gift);
  t.Click("GiftView/Open");
}

TEST_F(PopupTest, AnotherGamesCardComesBeforeItsButtonUnlessItIsStopped) {
  const auto card = core::Make<CrossPromoViewController>();
  screen->PresentViewController(card);
  CrossPromoView& view = card->TView();
  const Driver t;
  const Group& button = *t.Get<Group>("CrossPromoView/Button").GetObject().Get<Group>();
  int came = 0;
  view.TransitionEnter(1, [&] { ++came; });
  Pass(0.9);
  EXPECT_EQ(view.GetObject().Get<Group>()->alpha, 1);
  EXPECT_EQ(button.alpha, 0);
  Pass(0.6);
  EXPECT_EQ(button.alpha, 1);
  EXPECT_EQ(came, 1);
  view.TransitionEnter(1, [&] { ++came; });
  view.StopTransition();
  Pass(2);
  EXPECT_EQ(view.GetObject().Get<Group>()->alpha, 1);
  EXPECT_EQ(button.alpha, 1);
  EXPECT_EQ(came, 1);

  view.SetInteractable(false);
  for (const char* one : {"CrossPromoView/Button", "CrossPromoView/Close"})
    EXPECT_FALSE(t.Get<Button>(one).IsInteractable());
}

}  // namespace
}  // namespace ui
