#include "engine/ui/painter.h"

#include <gtest/gtest.h>

#include "engine/ui/drawing.h"
#include "engine/ui/text_layout.h"

namespace ui {
namespace {

using core::Color;
using core::Rect;

const Color Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

std::shared_ptr<Sprite> HalfDisc() {  // its right half is green, the left one clear
  return std::make_shared<Sprite>(core::Vector2{40, 40},
                                  [](Drawing& d) { d.Paint("M0 -20H20V20H0Z", Green); });
}

// 100 x 100 pixels, one unit each, the origin in the lower left corner.
class PainterTest : public ::testing::Test {
 protected:
  void Paint(const std::function<void()>& draw) {
    painter.Begin(picture, {0, 0, 100, 100}, Color::Black);
    draw();
    painter.End();
    picture.Read();
  }
  std::string At(int x, int y) { return picture.GetPixel(x, y).Hex().substr(0, 6); }

  render::Device device{{.title = "test"}};
  render::RenderTarget picture{100, 100, render::Format::Rgba8, false};
  Painter painter;
};

TEST_F(PainterTest, MixedThingsAreOneDrawCall) {
  const auto sprite = HalfDisc();
  const TextLayout text({"I"}, {.font = &Font::Black(), .size = 60}, {60, 60});
  Paint([&] {
    painter.Draw(Rect{0, 0, 100, 100}, Surface(Blue, 30).Border(4, Red));
    painter.Draw({0, 30, 40, 40}, *sprite);
    painter.Draw(text, {70, 50}, {.fill = Color::White, .outline = 3, .outlineColor = Green});
  });
  EXPECT_EQ(painter.DrawCalls(), 1u);
  EXPECT_EQ(At(1, 1), "000000");    // outside the round corner
  EXPECT_EQ(At(50, 2), "FF0000");   // border
  EXPECT_EQ(At(10, 50), "0000FF");  // the sprite's clear half
  EXPECT_EQ(At(30, 50), "00FF00");
  EXPECT_EQ(At(70, 50), "FFFFFF");
  EXPECT_EQ(At(70, 27), "00FF00");  // below the letter
}

TEST_F(PainterTest, ManyNewPicturesShowInTheFrameThatNeedsThem) {
  std::vector<std::unique_ptr<Sprite>> sprites;
  const auto shade = [](int i) { return Color{float(2 * i) / 255, 1, 0}; };
  for (int i = 0; i < 100; ++i)
    sprites.push_back(std::make_unique<Sprite>(core::Vector2{10, 10}, [color = shade(i)](Drawing& d) {
      d.PaintAndLine("M-5 -5H5V5H-5Z", color, 2, color);
    }));
  Paint([&] {
    for (int i = 0; i < 100; ++i)
      painter.Draw({float(i % 10) * 10, float(i / 10) * 10, 10, 10}, *sprites[size_t(i)]);
  });
  for (int i = 0; i < 100; ++i) EXPECT_EQ(At(i % 10 * 10 + 5, i / 10 * 10 + 5), shade(i).Hex().substr(0, 6));
}

TEST_F(PainterTest, APictureThatCantBePaintedStaysClearAndHidesNoOther) {
  const Sprite broken({40, 40}, [](Drawing& d) { d.Paint("no path", Red); });
  const auto sprite = HalfDisc();
  Paint([&] {
    painter.Draw({0, 0, 40, 40}, broken);
    painter.Draw({50, 0, 40, 40}, *sprite);
  });
  EXPECT_EQ(At(20, 20), "000000");
  EXPECT_EQ(At(80, 20), "00FF00");
}

TEST_F(PainterTest, GradientsRunAlongTheirAngle) {
  Paint([&] {
    painter.Box({0, 0, 100, 50}, {}, {Red, Blue, 90});
    painter.Box({0, 50, 100, 50}, {}, Fill({{0, Red}, {0.5f, Green}, {1, Blue}}, 90));
  });
  EXPECT_GT(picture.GetPixel(2, 20).r, 0.95f);
  EXPECT_NEAR(picture.GetPixel(50, 20).b, 0.5f, 0.02f);
  EXPECT_GT(picture.GetPixel(50, 70).g, 0.97f);
  EXPECT_NEAR(picture.GetPixel(75, 70).b, 0.5f, 0.02f);
}

TEST_F(PainterTest, RadialGradientsAreRoundAndEndBelowTheBorder) {
  const Fill fill = Fill::Radial(Red, Blue, {0.25f, 0.5f}, 0.5f);
  Paint([&] { painter.Draw(Rect{0, 0, 100, 100}, Surface(fill, 20).Border(4, Green)); });
  const float reach = fill.Reach({0, 0, 100, 100});
  EXPECT_NEAR(reach, 45, 0.2f);  // half the distance from the gradient's middle to a right corner
  for (const core::Vector2 at : {core::Vector2{25, 50}, {45, 50}, {25, 80}, {60, 60}, {90, 50}}) {
    const Color shown = picture.GetPixel(int(at.x), int(at.y));
    const float place = std::min(1.f, Distance(at, {25, 50}) / reach);
    EXPECT_NEAR(shown.b, place, 0.03f);
    EXPECT_NEAR(shown.r, 1 - place, 0.03f);
  }
  EXPECT_EQ(At(50, 1), "00FF00");
  EXPECT_EQ(At(1, 1), "000000");
}

TEST_F(PainterTest, PlacesTurnAndScale) {
  Paint([&] {
    painter.SetTransform(core::Matrix4x4::TRS({50, 50, 0}, core::Quaternion::Euler(0, 0, 90), {2, 2, 1}));
    painter.Box({0, -5, 20, 10}, {}, Red);  // now from the middle upwards
  });
  EXPECT_EQ(At(50, 85), "FF0000");
  EXPECT_EQ(At(42, 60), "FF0000");
  EXPECT_EQ(At(50, 45), "000000");
  EXPECT_EQ(At(65, 60), "000000");
}

TEST_F(PainterTest, ClipsMasksAndGroupsEndWithTheirPop) {
  const auto sprite = HalfDisc();
  Paint([&] {
    painter.PushClip({0, 50, 100, 50}, {0, 20});
    painter.PushClip({0, 0, 30, 100});
    painter.Box({0, 0, 100, 100}, {}, Red);
    painter.PopClip();
    painter.PopClip();

    painter.PushMask({.rect = {60, 60, 40, 40}, .sprite = sprite.get()});
    painter.Box({50, 50, 50, 50}, {}, Green);
    painter.PopMask();
    painter.PushMask({.rect = {60, 10, 20, 20}, .radii = {10, 10, 10, 10}, .inverted = true});
    painter.PushMask({.rect = {50, 0, 40, 40}});
    painter.Box({50, 0, 50, 50}, {}, Blue);
    painter.PopMask();
    painter.PopMask();

    painter.PushAlpha(0.5f);
    painter.PushAlpha(0.5f);
    painter.Box({30, 0, 10, 10}, {}, Color::White);
    painter.PopAlpha();
    painter.PopAlpha();
    painter.Box({40, 0, 10, 10}, {}, Color::White);
  });
  EXPECT_EQ(At(10, 48), "000000");
  EXPECT_EQ(At(10, 75), "FF0000");
  EXPECT_NEAR(picture.GetPixel(10, 59).r, 0.5f, 0.1f);  // the soft edge
  EXPECT_EQ(At(32, 75), "000000");
  EXPECT_EQ(At(70, 80), "000000");
  EXPECT_EQ(At(90, 80), "00FF00");
  EXPECT_EQ(At(70, 20), "000000");
  EXPECT_EQ(At(61, 11), "0000FF");  // beside the hole's round corner
  EXPECT_EQ(At(95, 20), "000000");
  EXPECT_NEAR(picture.GetPixel(35, 5).r, 0.25f, 0.01f);
  EXPECT_EQ(At(45, 5), "FFFFFF");
}

TEST_F(PainterTest, SectorsSlicesAndTiles) {
  const auto sprite = HalfDisc();
  sprite->border = {10, 10, 30, 10};
  Paint([&] {
    painter.DrawSector({0, 0, 40, 40}, nullptr, Red, 0, 270);
    painter.DrawSliced({0, 50, 100, 50}, *sprite);
    painter.DrawTiled({50, 0, 50, 40}, *sprite);
  });
  EXPECT_EQ(At(28, 28), "FF0000");
  EXPECT_EQ(At(12, 12), "FF0000");
  EXPECT_EQ(At(12, 28), "000000");  // the quarter that 270 degrees leave out
  EXPECT_EQ(At(65, 75), "000000");
  EXPECT_EQ(At(85, 75), "00FF00");  // the border keeps its width
  EXPECT_EQ(At(80, 20), "00FF00");
  EXPECT_EQ(At(95, 20), "000000");  // the second tile's clear half
}

TEST_F(PainterTest, MaterialsTintGreyAndAddLight) {
  render::Values material;
  material.SetFloat("_Unheard", 3);
  material.SetFloat("_Grayscale", 1);
  Paint([&] {
    painter.SetMaterial(&material);
    painter.Box({0, 0, 50, 100}, {}, Green);
    material.SetFloat("_Grayscale", 0);
    material.SetFloat("_Additive", 1);
    material.SetColor("_Color", Red);
    painter.SetMaterial(&material);
    painter.Box({0, 0, 20, 100}, {}, Color::White);
  });
  const Color gray = picture.GetPixel(30, 50), lit = picture.GetPixel(10, 50);
  EXPECT_NEAR(gray.r, gray.b, 0.01f);
  EXPECT_GT(gray.r, 0.3f);
  EXPECT_EQ(lit.r, 1);
  EXPECT_NEAR(lit.g, gray.g, 0.01f);
}

TEST(Painter, RecordsNothingWithoutGraphics) {
  render::RenderTarget picture(10, 10);
  Painter painter;
  painter.Begin(picture, {0, 0, 10, 10});
  painter.PushMask({.rect = {0, 0, 5, 5}, .sprite = HalfDisc().get()});
  painter.Draw(TextLayout({"text"}, {}, {10, 10}), {}, {});
  painter.PopMask();
  painter.End();
  EXPECT_FALSE(painter.IsRecording());
  EXPECT_EQ(painter.DrawCalls(), 0u);
}

}  // namespace
}  // namespace ui
