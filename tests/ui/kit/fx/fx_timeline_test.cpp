/*
 * Drives timelines, tweens, fades and gradients by counted frames and compares the values on the
 * way and at the end. The fixture supplies a canvas and a panel, to which the tests add the
 * components they need. A timeline asset names its target only by text, and Bind ties that name to
 * an object before Play. Tweens run by themselves once started, so a test starts one, steps
 * through its duration and looks at the result.
 */
#include "ui/kit/fx/fx_timeline.h"

#include <gtest/gtest.h>

#include "engine/animation/timeline.h"
#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/text.h"
#include "ui/kit/fx/custom_gradient.h"
#include "ui/kit/fx/custom_tweeners.h"
#include "ui/kit/fx/fx_effects.h"
#include "ui/kit/fx/screen_fader_handler.h"
#include "ui/kit/grayscale.h"
#include "ui/kit/text_icon_button.h"

namespace ui {
namespace {

using core::Color;
using core::Vector2;
using core::Vector3;

struct FxTimelineTest : core::EngineTest {
  Canvas& canvas = Canvas::Create("canvas");
  RectTransform& panel = RectTransform::Create("panel", &canvas.GetTransform());
};

TEST_F(FxTimelineTest, EffectsFollowTheTimeAndAreCompleteOnceItHasLeftThem) {
  auto asset = std::make_shared<animation::TimelineAsset>();
  const auto twice = std::make_shared<FxScaleEffect>();
  twice->FinalScale = Vector3::One * 2;
  asset->tracks = {
      FxTrack("Panel", {{.start = 1, .duration = 1, .effects = {std::make_shared<FxAlphaEffect>(), twice}}}),
      SectionLoopTrack(4, 180)};
  auto& timeline = canvas.GetObject().Add<animation::Timeline>(asset);
  timeline.Bind("Panel", &panel.GetObject());
  const auto alpha = [&] { return panel.GetObject().Get<Group>()->alpha; };
  timeline.Play();
  // Five frames reach 1.25, a quarter into the section from 1 to 2. The alpha is then 0.25 and the
  // scale 0.25 * 2 = 0.5.
  core::Frame::Step(0.25, 5);
  EXPECT_FLOAT_EQ(alpha(), 0.25f);
  EXPECT_FLOAT_EQ(panel.LocalScale().x, 0.5f);
  // Jumps past the section's end at 2, so the effects must get their final values although no
  // frame fell on that end.
  timeline.SetTime(2.5);
  core::Frame::Step(0.25);
  EXPECT_FLOAT_EQ(alpha(), 1);
  EXPECT_FLOAT_EQ(panel.LocalScale().x, 2);
  for (int i = 0; i < 20; ++i) {  // repeats the last second
    core::Frame::Step(0.25);
    EXPECT_GE(timeline.Time(), 2.75);
  }
  EXPECT_TRUE(timeline.IsPlaying());
  EXPECT_FLOAT_EQ(panel.LocalScale().x, 2);
  timeline.Stop();
  // Stopping undoes the effects, while merely leaving their section kept the scale at 2.
  EXPECT_EQ(panel.LocalScale(), Vector3::One);
  timeline.Play();
  panel.GetObject().DestroyNow();
  // 1.5 seconds lead into the section whose target is gone.
  core::Frame::Step(0.25, 6);  // the timeline goes on without the panel
}

TEST_F(FxTimelineTest, ARectangleMovesToAStoredLayout) {
  panel.SetOffset({200, 0});
  const RectTarget target{{0, 0}, {1, 0.5f}, {10, 20}, {-30, -40}, core::Quaternion::Euler(0, 0, 90)};
  RectTransform& there = RectTransform::Create("there", &canvas.GetTransform());
  // Applied at once to a second rectangle, which then holds the values that the moving panel has
  // to reach.
  target.ApplyTo(there);
  DoTransform(panel, target, 1);
  core::Frame::Step(0.5);
  EXPECT_NE(panel.Size(), there.Size());
  core::Frame::Step(0.25, 4);
  EXPECT_EQ(panel.Size(), there.Size());
  EXPECT_EQ(panel.Position(), there.Position());
  EXPECT_NEAR(panel.LocalRotation().EulerAngles().z, 90, 0.1f);

  DoTransform(panel, RectTarget::Around({5, 6}, {70, 80}), 1);
  core::Frame::Step(0.25);
  // Taken a quarter of the way, to show that the killed tween neither goes on nor jumps to its
  // end.
  const Vector2 size = panel.Size();
  core::Tween::KillAll(panel);
  core::Frame::Step(0.25, 6);
  EXPECT_EQ(panel.Size(), size);

  DoTransform(panel, RectTarget::Around({20.4f, 0}, {60, 60}), 1, core::Ease::Linear, /*snapping=*/true);
  for (int i = 0; i < 12; ++i) {
    core::Frame::Step(0.1);
    // Snapping has to hold in each frame on the way, not just in the last one.
    EXPECT_EQ(panel.OffsetMin().x, std::round(panel.OffsetMin().x));
  }
  // The target's 20.4 has become the whole number 20.
  EXPECT_EQ(panel.Offset().x, 20);
}

TEST_F(FxTimelineTest, ATestScenePlaysItsTimelinesAsItStarts) {
  const auto asset = std::make_shared<animation::TimelineAsset>();
  asset->tracks = {FxTrack("Panel", {{.duration = 1, .effects = {std::make_shared<FxAlphaEffect>()}}})};
  auto& scene = canvas.GetObject().Add<UIAnimationTestDelegate>();
  // Both timelines share one asset, but each is a component of its own and has to be started.
  for (int i = 0; i < 2; ++i)
    scene.directors.push_back(
        &RectTransform::Create("timeline", &panel).GetObject().Add<animation::Timeline>(asset));
  core::Frame::Step();
  // Nothing here has called Play, so the delegate must have done it in its first frame.
  for (const auto& timeline : scene.directors) EXPECT_TRUE(timeline->IsPlaying());
}

TEST_F(FxTimelineTest, AMovementReachesWhatHasMovedMeanwhile) {
  RectTransform& goal = RectTransform::Create("goal", &canvas.GetTransform());
  goal.SetOffset({100, 0});
  TweenMoveTowardsTransform(panel, goal, 1);
  core::Frame::Step(0.5);
  EXPECT_FLOAT_EQ(panel.Position().x, 50);
  // The goal moves away in the middle. A tween that had stored the place at its start would end at
  // (100, 0).
  goal.SetOffset({100, 300});
  core::Frame::Step(0.25, 3);
  EXPECT_EQ(panel.Position(), goal.Position());
}

TEST_F(FxTimelineTest, APanelsColoursGoTheirWayTogether) {
  Image& image = panel.GetObject().Add<Image>();
  // The tween starts from the colours the image has, so they are put on it first.
  SimpleGradient{Color::White, Color::Black}.ApplyTo(image);
  SimpleGradient{Color::Black, Color::White}.TweenToSequence(image, 1, core::Ease::Linear);
  core::Frame::Step(0.25);
  // After a quarter of the linear way, white has gone down to 1 - 0.25 and black up to 0 + 0.25.
  // Each stop moves on its own.
  EXPECT_FLOAT_EQ(image.surface.fill.stops[0].color.r, 0.75f);
  EXPECT_FLOAT_EQ(image.surface.fill.stops[1].color.r, 0.25f);
}

TEST_F(FxTimelineTest, AFadeTellsItsAlphaAndRunsAlone) {
  // A power of two, so that the alphas come out as exact floats and can be compared for equality.
  constexpr double step = 1. / 8;
  ScreenFaderHandler fader;
  std::vector<float> alphas, finished;
  int cancelled = 0;
  const auto fade = [&] {
    core::Start(fader.FadeOut(
        1, 0, [&](float alpha) { alphas.push_back(alpha); }, [&](float alpha) { finished.push_back(alpha); },
        [&] { ++cancelled; }));
  };
  core::Frame::Step(step);
  fade();
  // Starting a second fade at once must not double the reports: the alphas below only fall, and
  // there is a single finish.
  fade();
  core::Frame::Step(step, 6);
  EXPECT_EQ(alphas, std::vector({0.875f, 0.625f, 0.375f, 0.125f}));
  EXPECT_EQ(finished, std::vector({0.f}));
  fade();
  // Cancelled before the next frame. The one entry in finished is still that of the first fade.
  fader.CancelFade();
  core::Frame::Step(step, 6);
  EXPECT_EQ(cancelled, 1);
  EXPECT_FALSE(fader.IsFadeRunning);
  EXPECT_EQ(finished.size(), 1);
}

TEST_F(FxTimelineTest, AGradientLiesOverEverythingAtOnceAndRunsAlongIt) {
  auto& gradient = panel.GetObject().Add<CustomGradient>();
  // The red of two letters in a row: of the first one's left corners, and of the last one's lower right
  // corner.
  const auto colors = [&] {
    // The corners are listed as lower left, lower right, upper left and upper right, with y
    // pointing up.
    std::array<Quad, 2> quads{Quad{{{{0, 0}, {10, 0}, {0, 10}, {10, 10}}}, {}},
                              Quad{{{{10, 0}, {20, 0}, {10, 10}, {20, 10}}}, {}}};
    for (Quad& quad : quads) quad.colors.fill(Color::White.WithAlpha(0.5f));
    gradient.ModifyMesh(quads);
    // The gradient changes the colour but has to keep the alpha that the letters came with.
    EXPECT_FLOAT_EQ(quads[0].colors[0].a, 0.5f);
    return std::array{quads[0].colors[0].r, quads[0].colors[2].r, quads[1].colors[1].r};
  };
  EXPECT_EQ(colors(), (std::array{0.f, 1.f, 0.f}));  // the gradient is white at the top
  gradient.Offset = 0.5f;
  // The offset shifts where the gradient is read. The top drops from 1 to 0.5, while the bottom
  // can't go below the gradient's end and stays at 0.
  EXPECT_EQ(colors(), (std::array{0.f, 0.5f, 0.f}));
  gradient.Offset = 0;
  gradient.GradientType = CustomGradient::Type::Horizontal;
  // Now running from left to right, it gives both left corners the same white.
  EXPECT_EQ(colors(), (std::array{1.f, 1.f, 0.f}));
  gradient.AnimateColor = true;
  core::Frame::Step(0.5);
  // Half a second in, the two ends have gone a quarter of the way to each other's colour: 1 - 0.25
  // and 0 + 0.25.
  EXPECT_EQ(colors(), (std::array{0.75f, 0.75f, 0.25f}));
}

TEST_F(FxTimelineTest, AButtonThatIsOffLooksLikeIt) {
  Image& body = panel.GetObject().Add<Image>();
  Text& words = RectTransform::Create("words", &panel).GetObject().Add<Text>();
  auto& button = panel.GetObject().Add<TextIconButton>();
  panel.GetObject().SetActive(false);
  // Set while the panel is inactive, so the button has to look disabled once it is active again.
  button.SetInteractable(false);
  panel.GetObject().SetActive(true);
  EXPECT_EQ(body.material, Grayscale());
  EXPECT_EQ(words.color, button.textElementsDisabledColor);
  button.SetInteractable(true);
  // Enabling removes the grey material altogether and gives the text back its first colour.
  EXPECT_EQ(body.material, nullptr);
  EXPECT_EQ(words.color, Color::White);
}

}  // namespace
}  // namespace ui
