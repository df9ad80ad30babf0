/*
 * Checks widgets on a canvas, first by their numbers and then by the pixels they leave in a
 * picture. The first two tests resize rectangles and read back sizes, offsets and text scales
 * without drawing. The last one builds a small scene, draws it, changes it and draws again, so a
 * pixel can be compared before and after.
 */
#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace ui {
namespace {

using core::Color;
using core::Vector2;

// The rectangle is placed and sized before the widget is added to its object.
template <class T>
T& PutWidget(core::Transform& parent, Vector2 at, Vector2 size) {
  RectTransform& rect = RectTransform::Create("widget", &parent);
  rect.SetOffset(at);
  rect.SetSize(size);
  return rect.GetObject().Add<T>();
}

struct WidgetsTest : core::EngineTest {
  Canvas& canvas = Canvas::Create("canvas");
};

TEST_F(WidgetsTest, RectanglesFollowTheirParentAndKeepTheirOffset) {
  RectTransform& panel = RectTransform::Create("panel", &canvas.GetTransform());
  panel.SetSize({400, 200});
  RectTransform& strip = RectTransform::Create("strip", &panel);
  // Takes 10 + 30 off the width and 20 + 40 off the height: 400 x 200 leaves 360 x 140. The uneven
  // margins shift the middle by (10 - 30) / 2 and (20 - 40) / 2, hence the position (-10, -10) at
  // both panel sizes.
  strip.Fill(10, 20, 30, 40);
  RectTransform& corner = RectTransform::Create("corner", &panel);
  // Both anchors lie on the panel's corner at (200, 100), so position (190, 90) means an offset of
  // (-10, -10). When the panel grows, the corner moves to (300, 200) and the widget to (290, 190).
  corner.SetAnchors({1, 1}, {1, 1});
  corner.SetPosition({190, 90, 0});  // moved by code, as a tween does
  EXPECT_EQ(strip.Size(), Vector2(360, 140));
  EXPECT_EQ(corner.Offset(), Vector2(-10, -10));
  panel.SetSize({600, 400});
  EXPECT_EQ(strip.Size(), Vector2(560, 340));
  EXPECT_EQ(corner.Position(), core::Vector3(290, 190, 0));
  EXPECT_EQ(strip.Position(), core::Vector3(-10, -10, 0));
}

TEST_F(WidgetsTest, TextsMeasureAndShrinkWithTheirRectangle) {
  Text& text = PutWidget<Text>(canvas.GetTransform(), {}, {1000, 60});
  text.SetText("Tournament");
  const Vector2 natural = text.Measure();
  EXPECT_FLOAT_EQ(text.Layout().Scale(), 1);
  text.GetRect().SetSize({natural.x * 0.8f, 60});
  EXPECT_NEAR(text.Layout().Scale(), 0.8f, 0.01f);
  text.SetShapedText("Tour", false);
  EXPECT_LT(text.Measure().x, natural.x);
  // The shorter word fits the narrowed rectangle, so the earlier scale of 0.8 must not linger.
  EXPECT_FLOAT_EQ(text.Layout().Scale(), 1);
}

// Shows a text's first letters only.
struct Typing : MeshEffect {
  uint32_t shown = 0;
  // Hides letters by their alpha alone; the quads stay in place, so the visible letters don't
  // move.
  void ModifyMesh(std::span<Quad> quads) override {
    for (Quad& quad : quads)
      if (quad.character >= shown)
        for (Color& color : quad.colors) color.a = 0;
  }
};

TEST_F(WidgetsTest, MasksGroupsAndEffectsReachThePicture) {
  render::Device device({.title = "test"});
  render::RenderTarget picture(1125, 2436, render::Format::Rgba8, false);
  // Takes canvas units from the middle of the 1125 x 2436 picture, which makes one unit one pixel.
  const auto at = [&](int x, int y) { return picture.GetPixel(x + 562, y + 1218); };
  // Starts from black, so the second drawing can't pass on pixels left from the first.
  const auto draw = [&] {
    Painter clearing;
    clearing.Begin(picture, {0, 0, 1, 1}, Color::Black);
    clearing.End();
    canvas.DrawLayer(picture);
    picture.Read();
  };

  Image& window = PutWidget<Image>(canvas.GetTransform(), {0, 300}, {200, 200});
  window.color = {1, 0, 0};
  window.GetObject().Add<RectMask>();
  Image& wide = PutWidget<Image>(window.GetTransform(), {0, 0}, {800, 100});
  wide.color = {0, 1, 0};
  wide.GetObject().Add<Group>().alpha = 0.5f;

  Image& disc = PutWidget<Image>(canvas.GetTransform(), {0, -300}, {200, 200});
  disc.surface = Surface(Color{0, 0, 1}, 100);
  disc.GetObject().Add<ShapeMask>();
  PutWidget<Image>(disc.GetTransform(), {}, {400, 400}).color = {1, 1, 0};

  Text& text = PutWidget<Text>(canvas.GetTransform(), {}, {400, 100});
  text.SetStyle({.font = &Font::Black(), .size = 100, .align = Align::Left});
  text.SetText("HH");
  Typing typing;
  typing.shown = 1;
  text.AddEffect(typing);
  draw();

  EXPECT_NEAR(at(0, 300).g, 0.5f, 0.01f);
  // The green strip covers only y 250 to 350, so the red window shows here.
  EXPECT_EQ(at(0, 380).r, 1);
  EXPECT_EQ(at(150, 300).g, 0);  // outside the window
  EXPECT_EQ(at(0, -300).r, 1);
  // This point is about 134 from the disc's middle, beyond its radius of 100 but still inside its
  // 200 x 200 rectangle. A mask by rectangle would fail here.
  EXPECT_EQ(at(95, -205).r, 0);  // outside the disc
  // The text begins at x = -200, so 15 units further lies in the first stem of the first H. Half
  // the measured width further on is the same stem of the second H.
  EXPECT_EQ(at(-185, 0).r, 1);
  const float width = text.Measure().x / 2;
  EXPECT_EQ(at(int(-185 + width), 0).r, 0);
  text.RemoveEffect(typing);
  wide.GetObject().Destroy();  // vanishes from the picture at once
  draw();
  EXPECT_EQ(at(int(-185 + width), 0).r, 1);
  EXPECT_EQ(at(0, 300).g, 0);
}

}  // namespace
}  // namespace ui
