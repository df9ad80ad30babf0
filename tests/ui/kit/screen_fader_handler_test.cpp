#include "ui/kit/screen_fader_handler.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"

namespace ui {
namespace {

struct ScreenFaderHandlerTest : core::EngineTest {
  ScreenFaderHandler& fader = core::SceneObject::Create("Fader").Add<ScreenFaderHandler>();
  std::vector<float> alphas;
  float end = -1;
  int cancelled = 0;
  void FadeOut() {
    fader.FadeOut(
        1, 0, [&](float alpha) { alphas.push_back(alpha); }, [&](float alpha) { end = alpha; },
        [&] { ++cancelled; });
  }
};

TEST_F(ScreenFaderHandlerTest, FadesInHalfOfItsTimeUnlessItIsCancelled) {
  core::Frame::Step(0.125);
  FadeOut();
  FadeOut();  // ignored
  core::Frame::Step(0.125, 4);
  EXPECT_EQ(alphas, (std::vector{0.875f, 0.625f, 0.375f, 0.125f}));
  EXPECT_EQ(end, 0);

  fader.CancelFade();  // there is none
  end = -1;
  FadeOut();
  core::Frame::Step(0.125);
  fader.CancelFade();
  core::Frame::Step(0.125, 9);
  EXPECT_EQ(cancelled, 1);
  EXPECT_EQ(end, -1);
  EXPECT_FALSE(fader.IsFadeRunning());
}

}  // namespace
}  // namespace ui
