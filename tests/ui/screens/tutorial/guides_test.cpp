#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/core/tween.h"
#include "engine/core/until.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "engine/ui/pointers.h"
#include "foundation/client/gamepad_cursor.h"
#include "guided_finger.h"
#include "presentation/input/gesture_recognizer.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/popabarrel/tutorial.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/tutorial/match_coach.h"
#include "ui/screens/tutorial/metagame_overlay.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/screens/tutorial/tutorial_dialog.h"
#include "ui/screens/tutorial/tutorial_overlay.h"

namespace ui {
namespace {

// A screen with two buttons.
struct GuidesTest : core::EngineTest {
  GuidesTest() {
    art::ProvideIcons();
    render::Screen::SetResolution(1125, 2436);
    services->Wireframe->PresentViewController(screen);
    for (AnimatedButton* button : {&left, &right}) button->Own(button->Clicked.Add([this] { ++clicks; }));
    theme::Place(left, {-250, 0}, {300, 140});
    theme::Place(right, {250, 0}, {300, 140});
  }
  ~GuidesTest() override { services->Wireframe->Destroy(); }

  core::Vector3 Fingertip() { return t.Find("TutorialOverlayView/Hand").ToWorld(PointOfFinger); }
  static void Pass(double seconds) { core::Frame::Step(1.0 / 60, int(seconds * 60)); }

  const std::shared_ptr<ClientServices> services = SampleServices();
  const std::shared_ptr<ViewControllerImplementation<CanvasView>> screen =
      core::Make<ViewControllerImplementation<CanvasView>>(
          Canvas::Create("Screen").GetObject().Add<CanvasView>());
  AnimatedButton &left = CreateTextButton(screen->TView(), "Left", ""),
                 &right = CreateTextButton(screen->TView(), "Right", "");
  int clicks = 0;
  Driver t;
};

TEST_F(GuidesTest, StepsFollowEachOtherAndWaitForThePlayer) {
  std::string told;
  const core::Ref<StoryboardPresenter> guide =
      &StoryboardPresenter::Begin(services, *screen)
           .Delay(0.5f)
           .ThenExecute([&] { told += "a"; })
           .ThenShowMessage({.Text = LocalizedString("Thirty letters take half a sec")})
           .ThenExecuteAndPause([&] { told += "b"; })
           .ThenShowFloatingMessage({.Text = LocalizedString("Press left")})
           .ThenExecute([&] { told += "c"; });
  guide->Run();
  t.Step(0.3);
  const auto reward = core::Make<ViewControllerImplementation<CanvasView>>(
      Canvas::Create("Reward").GetObject().Add<CanvasView>());
  screen->PresentOnTop(reward);  // the guide waits for this
  t.Step(1);
  EXPECT_EQ(told, "");
  reward->SelfDismiss();
  t.Until([&] { return t.Shown("CoachOverlayView"); });
  EXPECT_EQ(told, "a");
  t.Step(0.4);
  t.Click("CoachOverlayView/Background");  // completes the text
  t.Step(1);
  EXPECT_TRUE(t.Shown("CoachOverlayView"));
  t.Click("CoachOverlayView/Background");
  t.Until([&] { return told == "ab"; });
  t.Step(1);
  EXPECT_FALSE(t.Shown("CoachOverlayView"));

  guide->Run();
  t.Step(2);
  ASSERT_TRUE(t.Shown("CoachOverlayView"));
  t.Click("Screen/Left");
  EXPECT_EQ(clicks, 1);
  guide->Run();
  EXPECT_EQ(told, "abc");
  EXPECT_FALSE(guide || screen->Presenting() || StoryboardPresenter::ArePresentersActive());
}

TEST_F(GuidesTest, TheCoachIsSeenInEachFrameBetweenTwoSentences) {
  StoryboardPresenter::Begin(services, *screen)
      .ThenShowMessage({.Text = LocalizedString("One")})
      .ThenShowMessage({.Text = LocalizedString("Two")})
      .Run();
  Pass(2);
  const auto isSeen = [] {  // only the coach is drawn by a camera of its own, so no other image has a texture
    return std::ranges::any_of(core::Scene::FindAll<Image>(),
                               [](const Image* image) { return image->texture != nullptr; });
  };
  t.Click("CoachOverlayView/Background");
  for (int frame = 0; frame < 60; ++frame) {
    t.Step();
    EXPECT_TRUE(isSeen()) << frame;
  }
  EXPECT_EQ(t.Read("CoachOverlayView/Message"), "Two");
}

TEST_F(GuidesTest, ATapOnTheCoachsNameCountsLikeOneAnywhereElse) {
  const core::Ref<StoryboardPresenter> guide =
      &StoryboardPresenter::Begin(services, *screen).ThenShowMessage({.Text = LocalizedString("One")});
  guide->Run();
  Pass(2);
  const core::Vector2 name = Pointers::ToPixels(t.Find("CoachOverlayView/Nameplate").WorldRect().Center());
  for (const input::TouchPhase phase : {input::TouchPhase::Began, input::TouchPhase::Ended}) {
    input::Input::ReportTouch(1, phase, name);
    t.Step();
  }
  Pass(1);
  EXPECT_FALSE(guide || t.Shown("CoachOverlayView"));
}

TEST_F(GuidesTest, AGuideCoversTheScreenDecidesAndShowsHowToSwipe) {
  std::string told;
  const core::Ref<StoryboardPresenter> guide =
      &StoryboardPresenter::Begin(services, *screen)
           .ThenTurnBlack([&] { told += "a"; }, [&] { told += "b"; })
           .ThenDecide([&] { return told == "ab"; }, [&] { told += "c"; }, [&] { told += "d"; })
           .ThenShowSwipingHandAndPause(2)
           .ThenExecute([&] { told += "e"; });
  guide->Run();
  Pass(1);
  EXPECT_EQ(told, "a");
  Pass(2.5);
  EXPECT_EQ(told, "abc");
  EXPECT_TRUE(t.Shown("StoryboardPresenterView/SwipingHand"));
  guide->Run();
  EXPECT_EQ(told, "abce");
}

TEST_F(GuidesTest, TheCoachOfAMatchExplainsAndSetsAGoal) {
  MatchCoach coach(services);
  coach.SpeakOver(*screen);
  std::string told;
  coach.Say({LocalizedString("One"), LocalizedString("Two")}, [&] {
    told += "said";
    coach.ShowGoal(LocalizedString("Three"), [&] { told += " go"; });
  });
  for (int message = 0; message < 2; ++message) {
    Pass(2.5);
    EXPECT_EQ(told, "");
    t.Click("CoachOverlayView/Background");
    Pass(1);
  }
  EXPECT_EQ(told, "said");
  t.Click("GoalCardView/Ground");
  Pass(1);
  EXPECT_EQ(told, "said go");
  EXPECT_FALSE(screen->Presenting());
}

TEST_F(GuidesTest, GamepadPlayersCanPassTheSwipeLesson) {
  auto& recognizer =
      // As during a match.
      core::SceneObject::Create("GestureRecognizer").Add<presentation::GestureRecognizer>();
  bool hasLearned = false;
  StoryboardPresenter::Begin(services, *screen)
      .ThenAskForSwipe(LocalizedString("Swipe"), LocalizedString("up"))
      .ThenExecute([&] { hasLearned = true; })
      .Run();
  Pass(7);
  EXPECT_FALSE(foundation::GamepadCursor::Suppressed);
  t.Click("SwipeLessonView/Ground");
  Pass(1);
  EXPECT_TRUE(hasLearned && foundation::GamepadCursor::Suppressed);
  recognizer.GetObject().Destroy();
}

TEST_F(GuidesTest, TheMatchAgainstBarrelsFollowsOnlyACompletedLesson) {
  int matches = 0;
  const auto begin = [&] {
    const auto lesson = core::Make<PopABarrelTutorialViewController>(services);
    lesson->TView().Own(lesson->Finished.Add([&] { ++matches; }));
    screen->PresentViewController(lesson);
    Pass(1);
  };
  begin();
  screen->DismissPresentedViewController(/*forceDestroy=*/true);  // as a link does
  Pass(0.1);
  EXPECT_EQ(matches, 0);
  begin();
  t.Until(
      [&] {
        if (t.Shown("CoachOverlayView/Background")) t.Click("CoachOverlayView/Background");
        t.Step(0.5);
        return !screen->Presenting();
      },
      60);
  EXPECT_EQ(matches, 1);
}

TEST_F(GuidesTest, ADialogCanWaitUntilItIsWantedAndChangeItsWords) {
  const auto dialog = core::Make<ScoreTutorialViewController>(services);
  int taps = 0;
  dialog->Setup(LocalizedString("One"), [&] { ++taps; });
  screen->PresentViewController(dialog);
  const auto tap = [&] { t.Get<Button>("TutorialDialogView/Ground").Click(); };
  const auto isShown = [&] { return t.Shown("TutorialDialogView/Dialog"); };
  Pass(2.6);
  EXPECT_FALSE(isShown());
  Pass(2.2);
  EXPECT_TRUE(isShown());
  tap();
  EXPECT_EQ(taps, 0);
  Pass(0.4);
  dialog->SetNextText(LocalizedString("Two"));
  EXPECT_EQ(t.Read("TutorialDialogView/Dialog"), "One");
  Pass(0.4);
  EXPECT_EQ(t.Read("TutorialDialogView/Dialog"), "Two");
  tap();
  EXPECT_EQ(taps, 1);
}

TEST_F(GuidesTest, AFreeHandFollowsWhereItIsSent) {
  using Hand = MetagameOverlayView::HandImageType;
  auto& view = MetagameOverlayView::Create();
  screen->PresentViewController(core::Make<ViewControllerImplementation<MetagameOverlayView>>(view));
  view.SetHand({0, -500}, Hand::Drag);
  view.ShowHand(true);
  int arrivals = 0;
  view.MoveHand(theme::RectOf(left), {0, 50}, {.MoveDuration = 1, .Completed = [&] { ++arrivals; }});
  Pass(0.5);
  theme::Place(left, {200, 300}, {300, 140});
  view.ChangeHand(Hand::Pressed);
  Pass(0.6);
  EXPECT_EQ(arrivals, 1);
  const core::Vector3 hand = t.Find("MetagameOverlayView/Pressed").Position();
  EXPECT_NEAR(hand.x, 200, 1);
  EXPECT_NEAR(hand.y, 350, 1);
}

TEST_F(GuidesTest, AGuideEndsWithItsScreen) {
  const core::Ref<StoryboardPresenter> guide =
      &StoryboardPresenter::Begin(services, *screen).Delay(0.5f).ThenExecute([] { FAIL(); });
  guide->Run();
  t.Step(0.2);
  screen->DismissPresentedViewController(/*forceDestroy=*/true);
  EXPECT_FALSE(guide);
  t.Step(1);
}

TEST_F(GuidesTest, NewPlayersMaySkipTheLessons) {
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  const auto show = [&](bool isAllowed) {
    remote.TutorialConfiguration.SkipOnboardingTutorialEnabled = isAllowed;
    std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
        ->UpdateRemoteConfiguration(remote);
    StoryboardPresenter::Begin(services, *screen).AfterIntro({.Text = LocalizedString("Hello")}, true).Run();
    Pass(1);
  };
  show(false);
  EXPECT_FALSE(t.Shown("CoachOverlayView/Skip"));
  StoryboardPresenter::ClearAllPresenters();
  EXPECT_FALSE(t.Shown("CoachOverlayView"));

  bool hasRestarted = false;
  services->RestartGame = [&] { hasRestarted = true; };
  show(true);
  t.Click("CoachOverlayView/Skip");
  Pass(1);
  EXPECT_FALSE(hasRestarted);
  t.Click("GenericPopupView/Button2");
  EXPECT_TRUE(core::testing::Until([&] { return hasRestarted; },
                                   [&] { t.Step(); }));  // once the back end knows about the skip
}

TEST_F(GuidesTest, OnlyWhatIsBrightCanBeTouched) {
  const auto overlay = CreateTutorialOverlayViewController(services);
  screen->PresentViewController(overlay);
  overlay->Display({.Target = &theme::RectOf(left), .BlocksBackground = true});
  Pass(1);
  EXPECT_TRUE(t.Shown("TutorialOverlayView/Hand"));
  t.Click("Screen/Left");
  EXPECT_ANY_THROW(t.Click("Screen/Right"));
  overlay->Display(
      {.Target = &theme::RectOf(left), .SubTarget = &theme::RectOf(right), .BlocksBackground = true});
  Pass(1);
  t.Click("Screen/Right");
  left.GetObject().SetActive(false);  // players aren't stuck when the target disappears
  overlay->Display({.Target = &theme::RectOf(left), .BlocksBackground = true});
  Pass(1);
  t.Click("Screen/Right");
  EXPECT_EQ(clicks, 3);
}

TEST_F(GuidesTest, TheHandWaitsForATargetToRest) {
  const auto overlay = CreateTutorialOverlayViewController(services);
  screen->PresentViewController(overlay);
  core::TweenLocalPosition(left.GetTransform(), {0, 300, 0}, 0.5f);
  overlay->Display({.Target = &theme::RectOf(left)});
  Pass(0.4);
  EXPECT_FALSE(t.Shown("TutorialOverlayView/Hand"));
  EXPECT_FALSE(t.Shown("TutorialOverlayView/Highlight"));
  Pass(1.5);
  EXPECT_TRUE(t.Shown("TutorialOverlayView/Highlight"));
  const core::Vector3 tip = Fingertip();
  EXPECT_NEAR(tip.x, 150 - 24, 1);
  EXPECT_NEAR(tip.y, 300 - 70 + 24, 1);
}

TEST_F(GuidesTest, NothingIsHighlitOnAPopupThatCloses) {
  const auto overlay = CreateTutorialOverlayViewController(services);
  screen->AttachViewController(overlay, RelativeViewPlacement::Above);
  const auto popup = core::Make<PopupViewController<PopupView>>(PopupView::Create<PopupView>("Popup", ""));
  screen->PresentViewController(popup);
  overlay->Display({.Target = &t.Find("Popup/Close")});
  Pass(1);
  EXPECT_TRUE(t.Shown("TutorialOverlayView/Highlight"));
  popup->Close();
  t.Step();
  EXPECT_FALSE(t.Shown("TutorialOverlayView/Highlight"));
}

// The button's text, price and badge stay readable, and a tap at the fingertip hits the button.
TEST_F(GuidesTest, TheHandLiesInACornerWhereAllOfItShows) {
  const auto overlay = CreateTutorialOverlayViewController(services);
  screen->PresentViewController(overlay);
  const struct {
    core::Vector2 place, size, tip;  // `tip`: the fingertip, from the target's middle
  } cases[] = {
      {{0, 0}, {300, 140}, {126, -46}},       // in the lower right corner
      {{280, 0}, {400, 140}, {112.5f, -46}},  // at the lower edge, as the hand must stay on the screen
      {{480, 1100}, {120, 120}, {-36, -36}},  // in the lower left corner
      {{-480, -1150}, {150, 130}, {51, 41}},  // in the upper right corner
      {{480, -1150}, {150, 130}, {-51, 41}},  // in the upper left corner
      {{0, 0}, {700, 900}, {0, 0}},           // in the middle of a champion
  };
  for (const auto& [place, size, tip] : cases) {
    theme::Place(left, place, size);
    overlay->Display({.Target = &theme::RectOf(left),
                      .Message = LocalizedString("Here"),
                      .MessageOffset = {0, size.y / 2 + 50}});
    Pass(1.5);
    const core::Vector3 at = Fingertip();
    EXPECT_NEAR(at.x, place.x + tip.x, 1);
    EXPECT_NEAR(at.y, place.y + tip.y, 1);
    const core::Vector3 wrist = t.Find("TutorialOverlayView/Hand").ToWorld({0, -PointOfFinger.y, 0});
    EXPECT_FALSE(t.Find("CoachDialog/Message").WorldRect().Contains({wrist.x, wrist.y})) << wrist.y;
  }
}

TEST_F(GuidesTest, WordsStayOnTheScreen) {
  const auto overlay = CreateTutorialOverlayViewController(services);
  screen->PresentViewController(overlay);
  const core::Rect area = Canvas::SafeArea();
  for (const core::Vector2 at : {core::Vector2{-500, 0}, {500, 1150}, {0, -1150}}) {
    theme::Place(left, at, {100, 100});
    overlay->Display({.Target = &theme::RectOf(left),
                      .Message = LocalizedString("Here"),
                      .MessageAnchor = TutorialOverlayConfig::DialogAnchorType::Left});
    Pass(1);
    const core::Rect box = t.Find("CoachDialog/Message").WorldRect();
    EXPECT_TRUE(box.x >= area.x && box.XMax() <= area.XMax() && box.y >= area.y && box.YMax() <= area.YMax())
        << box.x << ", " << box.y;
    EXPECT_FALSE(box.Contains(at));
  }
}

}  // namespace
}  // namespace ui
