#include "presentation/input/gesture_recognizer.h"

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/input/gamepad.h"
#include "engine/input/moving_finger.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "foundation/client/gamepad_cursor.h"
#include "match/simulation/match_world.h"

namespace presentation {
namespace {

using core::Vector2;
using input::Input;
using match::RawInput;
using Phase = match::TouchPhase;

struct GestureRecognizerTest : core::EngineTest {
  GestureRecognizerTest() {
    Input::Reset();
    Input::Start();
    Input::ReportScreen({540, 1170}, 220);
    recognizer = &core::SceneObject::Create("GestureRecognizer").Add<GestureRecognizer>();
    recognizer->Own(recognizer->Tapped.Add([this](Vector2) { heard += "tap "; }));
    recognizer->Own(recognizer->DoubleTapped.Add([this](Vector2) { heard += "double "; }));
  }
  ~GestureRecognizerTest() override {
    Input::Reset();
    input::Gamepad::ReportConnected(false);
  }

  static void Frames(int count = 1) {
    for (; count > 0; --count) core::Frame::Step(1 / 60.0);
  }
  static void Touch(input::TouchPhase phase, Vector2 place, int finger = 1) {
    Input::ReportTouch(finger, phase, place);
    Frames();
  }
  void Drag(Vector2 way, int frames = 3) {
    const Vector2 start{200, 300};
    Touch(input::TouchPhase::Began, start);
    for (int i = 1; i <= frames; ++i)
      Touch(input::TouchPhase::Moved, start + way * (float(i) / float(frames)));
    Touch(input::TouchPhase::Ended, start + way);
  }
  std::string Phases() {
    std::string phases;
    for (auto taken = recognizer->Consume(); !taken.empty(); taken = recognizer->Consume()) {
      for (const RawInput& sample : taken) phases += "BMSEC"[int(sample.Phase)];
      phases += ' ';
    }
    return phases;
  }

  core::Ref<GestureRecognizer> recognizer;
  std::string heard;
};

TEST_F(GestureRecognizerTest, TellsTapsFromSwipesByLengthAndDirection) {
  struct Case {
    Vector2 way;
    bool isSwipe;
  };
  for (const Case& c :
       {Case{{0, 45}, false}, {{0, 50}, true}, {{94, 0}, false}, {{98, 0}, true}, {{0, -50}, true}}) {
    heard.clear();
    Drag(c.way);
    EXPECT_EQ(heard, c.isSwipe ? "" : "tap ") << c.way.x << " " << c.way.y;
    EXPECT_EQ(recognizer->InputThrottle.HasData(), c.isSwipe) << c.way.x << " " << c.way.y;
    Phases();
    Frames(10);  // otherwise the next tap would be a double tap
  }
}

TEST_F(GestureRecognizerTest, ASwipeWithinOneFrameStillHasABeginningAndAnEndForTwoSteps) {
  Drag({0, 300}, 0);
  EXPECT_EQ(Phases(), "B E ");
  Drag({0, 300}, 2);
  EXPECT_EQ(Phases(), "MMB E ");  // the newest phase comes first
}

// A late frame brings all movements of the finger since the last one.
TEST_F(GestureRecognizerTest, ASwipeIsAsFastAsTheFingerWas) {
  Frames(60);
  Input::ReportTouch(1, input::TouchPhase::Began, {200, 300}, 0.6);
  Input::ReportTouch(1, input::TouchPhase::Moved, {200, 500}, 0.3);
  Input::ReportTouch(1, input::TouchPhase::Ended, {200, 600}, 0.1);
  Frames(2);
  float seconds = 0;
  for (auto taken = recognizer->Consume(); !taken.empty(); taken = recognizer->Consume())
    for (const RawInput& sample : taken) seconds += sample.DeltaTime;
  EXPECT_NEAR(seconds, 0.5f, 0.001f);
}

TEST_F(GestureRecognizerTest, ASwipeIsAsStrongAndReachesTheMatchAsSoonAtAnyFrameRate) {
  match::testing::MatchWorld world({});
  float swipeSeconds = 0;
  double taken = 0;
  const core::Connection match = core::Frame::Add(core::Phase::FixedUpdate, "match", [&] {
    for (const RawInput& sample : recognizer->Consume()) {
      swipeSeconds += sample.DeltaTime;
      if (sample.Phase == Phase::Ended) taken = core::Time::UnscaledNow();
    }
  });
  for (const double seconds : {0.1, 0.2, 0.35}) {
    float usual = 0;
    for (const int rate : {60, 120, 30, 20, 15})
      for (const double late : {0.1, 0.35, 0.6, 0.85}) {  // in frames
        const double frame = 1. / rate;
        swipeSeconds = 0;
        taken = 0;
        const input::testing::MovingFinger finger({200, 300}, {30, 400}, seconds, late * frame);
        for (double passed = 0; passed < seconds + 0.2; passed += frame) core::Frame::Step(frame);
        const float power =
            100 * world.config->SwipeTimeParameters.GetSpeedNormalizedWithTimeSwiping(swipeSeconds);
        if (usual == 0) usual = power;
        EXPECT_NEAR(power, usual, 2) << seconds << " s at " << rate << ", " << late;
        const double waited = taken - finger.EndTime();
        // A step comes every 0.05 s, with the next frame. If a swipe begins and ends between two frames, its
        // end has to wait for one more step.
        const double step = std::ceil(0.05 * rate) * frame;
        const double most = step + (seconds < 2 * frame ? step : 0) + 0.001;
        EXPECT_TRUE(waited >= 0 && waited < most) << waited << " s of " << seconds << " at " << rate;
      }
  }
}

TEST_F(GestureRecognizerTest, TwoQuickTapsAreADoubleTap) {
  Drag({});
  Frames(2);
  Drag({});
  EXPECT_EQ(heard, "tap double ");
  Frames(10);
  Drag({});
  Frames(10);
  Drag({});
  EXPECT_EQ(heard, "tap double tap tap ");
  Drag({0, 200});
  EXPECT_EQ(heard, "tap double tap tap tap ") << "the second touch became a swipe";
}

TEST_F(GestureRecognizerTest, LeavesTheScreensWidgetsAlone) {
  auto& canvas = ui::Canvas::Create("Hud");
  auto& button = ui::RectTransform::Create("Button", &canvas.GetTransform()).GetObject().Add<ui::Image>();
  button.surface = ui::Surface(core::Color::White);
  ui::RectTransform::Of(&button.GetTransform())->SetSize({4000, 4000});
  Frames();
  Drag({});
  Drag({0, 300});
  EXPECT_EQ(heard, "");
  EXPECT_EQ(Phases(), "");
}

TEST_F(GestureRecognizerTest, ASecondFingerGoesOnWithTheSwipe) {
  const auto end = [&] { return recognizer->InputThrottle.GetThrottledLast(); };
  Touch(input::TouchPhase::Began, {200, 300});
  Touch(input::TouchPhase::Moved, {200, 500});
  Touch(input::TouchPhase::Began, {300, 600}, 2);
  EXPECT_EQ(end(), Vector2(200, 500));
  Frames();
  EXPECT_EQ(end(), Vector2(300, 600));
  Touch(input::TouchPhase::Ended, {200, 500});
  EXPECT_EQ(end(), Vector2(300, 600));
  EXPECT_EQ(Phases(), "SSMB E ");
}

TEST_F(GestureRecognizerTest, AFingerTakenAwayEndsItsSwipe) {
  Touch(input::TouchPhase::Began, {200, 300});
  Touch(input::TouchPhase::Moved, {200, 500});
  Input::Forget();
  Frames(2);
  EXPECT_EQ(Phases(), "MB E ");
  Drag({0, 300}, 1);
  EXPECT_EQ(Phases(), "MB E ");
}

TEST_F(GestureRecognizerTest, SwipesOverAThirdOfTheHeightCountAlikeInAllWindows) {
  match::testing::MatchWorld world({});
  auto& parameters = world.config->SwipeTimeParameters;
  recognizer->SetSwipeParameters({world.config, &parameters});
  const auto lengthIn = [&](Vector2 size, float dpi) {
    Input::ReportScreen(size, dpi);  // as the player changes the window during a match
    return parameters.LengthNormalizationWithSwipeLength(size.y / 3);
  };
  const float phone = lengthIn({1125, 2436}, 460);
  for (const Vector2 window : {Vector2{540, 1170}, {768, 1024}, {1920, 1080}, {960, 1080}, {3440, 1440}})
    EXPECT_NEAR(lengthIn(window, 460 * window.y / 2436), phone, 0.01f) << window.x;
  const float tablet = lengthIn({2048, 2732}, 264);
  EXPECT_NEAR(tablet, 326 / 1.7f * 2732 / 3 / 264, 0.01f);

  Input::ReportScreen({540, 1170}, 220);
  Drag({0, 60});
  EXPECT_EQ(std::exchange(heard, ""), "");
  Input::ReportScreen({1125, 2436}, 460);
  Phases();
  Drag({0, 60});
  EXPECT_EQ(heard, "tap ") << "not far enough for a swipe in the larger window";
}

TEST_F(GestureRecognizerTest, ATriggerSwipesOnceForEachPull) {
  match::testing::MatchWorld world({});
  auto& parameters = world.config->SwipeTimeParameters;
  recognizer->SetSwipeParameters({world.config, &parameters});
  input::Gamepad::ReportConnected(true);
  EXPECT_TRUE(foundation::GamepadCursor::Suppressed);

  const auto pull = [&](float strength) {
    input::Gamepad::ReportTriggers(0, strength);
    Frames();
  };
  pull(0.15f);
  EXPECT_EQ(Phases(), "");
  input::Gamepad::ReportSticks({}, {1, 0});  // 40 degrees to the right
  for (const float strength : {0.5f, 1.f, 1.f, 0.7f, 0.59f, 0.5f, 0.3f, 0.f}) pull(strength);
  ASSERT_TRUE(recognizer->InputThrottle.HasData());
  const RawInput end = recognizer->InputThrottle.GetThrottledRawInput();
  EXPECT_EQ(Phases(), "SSMMB E ");
  const Vector2 way = end.Position - end.StartPosition;
  EXPECT_NEAR(parameters.LengthNormalizationWithSwipeLength(way.Magnitude()), 575, 1);
  EXPECT_NEAR(SignedAngle(way, Vector2::Up), 40, 0.1);

  pull(1);
  std::string seen;
  const core::Connection match =
      core::Frame::Add(core::Phase::FixedUpdate, "match", [&] { seen += Phases(); });
  core::Frame::Step(0.05);
  input::Gamepad::ReportTriggers(0, 0);
  core::Frame::Step(0.05);
  EXPECT_EQ(seen, "SMB E ") << "the steps of the frame that sees the release get the end";

  recognizer->GetObject().SetActive(false);
  EXPECT_FALSE(foundation::GamepadCursor::Suppressed);
}

TEST(InputThrottle, TellsHowLongTheSwipeHasTaken) {
  InputThrottle throttle;
  const auto add = [&](Phase phase, float seconds) { throttle.Enqueue({phase, {1, 2}, {3, 4}, seconds, 0}); };
  EXPECT_FLOAT_EQ(throttle.GetThrottledSwipeTime(), 10000);
  add(Phase::Began, 0);
  add(Phase::Moved, 0.25f);
  EXPECT_FLOAT_EQ(throttle.GetThrottledSwipeTime(), 10000) << "no step has seen it yet";
  throttle.Consume();
  add(Phase::Moved, 0.5f);
  EXPECT_FLOAT_EQ(throttle.GetThrottledSwipeTime(), 0.75f);
  add(Phase::Ended, 0.5f);
  add(Phase::Began, 0);
  EXPECT_EQ(throttle.Consume().size(), 2u);
  add(Phase::Moved, 0.125f);
  throttle.Consume();
  add(Phase::Stationary, 0.125f);
  EXPECT_FLOAT_EQ(throttle.GetThrottledSwipeTime(), 0.25f) << "of the second swipe";
}

// The swipe's line is drawn after a frame's steps, which may have taken all samples.
TEST_F(GestureRecognizerTest, ASwipeShowsUntilTheFrameInWhichItsEndIsTaken) {
  InputThrottle throttle;
  throttle.Enqueue({Phase::Moved, {1, 2}, {3, 4}, 0, 0});
  throttle.Enqueue({Phase::Ended, {1, 2}, {5, 6}, 0, 0});
  throttle.Consume();
  EXPECT_TRUE(throttle.HasData());
  EXPECT_EQ(throttle.GetThrottledLast(), Vector2(5, 6));
  Frames();
  EXPECT_FALSE(throttle.HasData());
}

}  // namespace
}  // namespace presentation
