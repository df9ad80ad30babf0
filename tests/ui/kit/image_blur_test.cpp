/*
 * Draws a black ground, a white right half and a blur on top, and judges the blur by one pixel
 * beside the edge. Cover gives each layer a canvas with its own depth, and NearEdge draws anew
 * before it reads the pixel.
 */
#include "ui/kit/image_blur.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/scene_object.h"
#include "engine/render/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "foundation/client/quality_wrapper.h"

namespace ui {
namespace {

struct ImageBlurTest : core::EngineTest {
  // The settings are static and would otherwise carry over to later tests.
  ~ImageBlurTest() override { foundation::BlurSettings::SetBlurSettings(0, 0, 0); }

  template <class T>
  T& Cover(const char* name, float depth) {
    RectTransform& rect = RectTransform::Create(name, &Canvas::Create(name, depth).GetTransform());
    rect.Fill();
    return rect.GetObject().Add<T>();
  }
  // Returns the brightness just beside the edge between black and white, on the black side.
  float NearEdge() {
    render::Screen::Draw();
    render::Screen::Picture().Read();
    // The picture is 400 wide with its edge at 200, so 196 lies four pixels into the black.
    return render::Screen::Picture().GetPixel(196, 400).r;
  }
  render::Device device{{.title = "test"}};
};

TEST_F(ImageBlurTest, ShowsWhatLiesBelowAsItWasUnlessItIsDynamic) {
  render::Screen::SetResolution(400, 800);
  Image& ground = Cover<Image>("ground", 0);
  ground.color = core::Color::Black;
  Image& right = Cover<Image>("right", 1);
  right.GetRect().SetAnchors({0.5f, 0}, {1, 1});
  EXPECT_EQ(NearEdge(), 0);

  ImageBlur& blur = Cover<ImageBlur>("blur", 2);
  const float blurred = NearEdge();
  // White has bled across the edge, but less than half of it.
  EXPECT_GT(blurred, 0.1f);
  EXPECT_LT(blurred, 0.5f);

  right.SetEnabled(false);
  // The blur still shows the picture it took earlier, although the white is gone.
  EXPECT_EQ(NearEdge(), blurred);
  blur.isDynamic = true;
  EXPECT_EQ(NearEdge(), 0);

  right.SetEnabled(true);
  const int32_t never = foundation::QualityWrapper::NumberOfQualities();
  foundation::BlurSettings::SetBlurSettings(0, never, 0);
  // The white half is back, yet the pixel is fully black, so these settings switch the blurring
  // off.
  EXPECT_EQ(NearEdge(), 0);
}

}  // namespace
}  // namespace ui
