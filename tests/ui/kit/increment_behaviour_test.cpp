/*
 * Steps a pulse through frames of known length and checks scale and colour at its turning points,
 * then compares the pixels of a brightened picture. The expected peaks are computed from the
 * component's own factors, so tuning those factors doesn't upset the tests.
 */
#include "ui/kit/increment_behaviour.h"

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "ui/theme/widgets.h"

namespace ui {
namespace {

struct IncrementBehaviourTest : core::EngineTest {};

TEST_F(IncrementBehaviourTest, PulsesAndComesToRestWhereItBegan) {
  auto& canvas = Canvas::Create("Screen");
  Text& text = theme::CreateText(canvas, "45");
  text.color = {0.2f, 0.3f, 0.4f, 0.5f};
  auto& pulse = canvas.GetObject().Add<IncrementBehaviour>();
  pulse.textGraphics = {&text};
  pulse.cycleDuration = 0.2f;
  const auto size = [&] { return text.GetTransform().LocalScale().x; };
  pulse.StartPlaying();
  pulse.StartPlaying();  // changes nothing
  for (int round = 0; round < 3; ++round) {
    // cycleDuration covers one direction: 0.2 s lead to the peak and another 0.2 s back, so each
    // round ends at scale 1, where the next begins.
    core::Frame::Step(0.2);
    EXPECT_NEAR(size(), pulse.scaleFactor, 1e-3);
    EXPECT_NEAR(text.color.r, 0.2f + pulse.brightnessFactor, 1e-3);
    EXPECT_EQ(text.color.a, 0.5f);
    core::Frame::Step(0.2);
    EXPECT_NEAR(size(), 1, 1e-3);
  }
  // Stops on the way to a peak. The 6 steps of 0.02 s give it 0.12 s to return, and the tolerance
  // is tighter than in the rounds.
  core::Frame::Step(0.15);
  pulse.StopPlaying();
  for (int i = 0; i < 6; ++i) core::Frame::Step(0.02);
  EXPECT_NEAR(size(), 1, 1e-6);
  EXPECT_NEAR(text.color.r, 0.2f, 1e-6);
}

TEST_F(IncrementBehaviourTest, BrightensPicturesWhereThereIsSomethingToSee) {
  const IncrementBehaviour& pulse = IncrementBehaviour::Of(theme::CreateText(Canvas::Create("Screen"), ""));
  render::Texture picture(3, 2);
  picture.SetPixel(0, 1, {0.2f, 0.4f, 0.95f});
  picture.SetPixel(1, 1, {0.2f, 0, 0, 0.5f});
  const auto bright = pulse.AdjustBrightness(picture);
  const float more = 0.6f * pulse.brightnessFactor;
  const auto expect = [&](int x, core::Color color) {
    const core::Color shown = bright->GetPixel(x, 1);
    for (const float off : {shown.r - color.r, shown.g - color.g, shown.b - color.b, shown.a - color.a})
      EXPECT_NEAR(off, 0, 0.01f) << x;
  };
  expect(0, {0.2f + more, 0.4f + more, 1});
  // At half opacity, half of the brightening is added.
  expect(1, {0.2f + more / 2, more / 2, more / 2, 0.5f});
  expect(2, core::Color::Clear);
}

}  // namespace
}  // namespace ui
