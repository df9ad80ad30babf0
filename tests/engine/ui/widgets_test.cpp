#include "engine/core/engine_test.h"
#include "engine/ui/image.h"
#include "engine/ui/sheet.h"
#include "engine/ui/text.h"

namespace ui {
namespace {

using core::Color;
using core::Vector2;

struct WidgetsTest : core::EngineTest {
  Sheet sheet;
};

TEST_F(WidgetsTest, TextsMeasureAndShrinkWithTheirRectangle) {
  Text& text = Sheet::Put<Text>(sheet.root, {}, {1000, 60});
  text.SetText("Tournament");
  const Vector2 natural = text.Measure();
  EXPECT_FLOAT_EQ(text.Layout().Scale(), 1);
  text.area.width = natural.x * 0.8f;
  EXPECT_NEAR(text.Layout().Scale(), 0.8f, 0.01f);
  text.SetPrepared("Tour", false);
  EXPECT_LT(text.Measure().x, natural.x);
  EXPECT_FLOAT_EQ(text.Layout().Scale(), 1);
}

// Shows a text's first letters only.
struct Typing : MeshEffect {
  uint32_t shown = 0;
  void ModifyMesh(std::span<Quad> quads) override {
    for (Quad& quad : quads)
      if (quad.character >= shown)
        for (Color& color : quad.colors) color.a = 0;
  }
};

TEST_F(WidgetsTest, EffectsMaterialsAndColoursReachThePicture) {
  render::Device device({.title = "test"});
  render::RenderTarget picture(1125, 600, render::Format::Rgba8, false);
  const auto at = [&](int x, int y) { return picture.GetPixel(x + 562, y + 300); };

  Text& text = Sheet::Put<Text>(sheet.root, {}, {400, 100});
  text.SetStyle({.font = &Font::Black(), .size = 100, .align = Align::Left});
  text.SetText("HH");
  Typing typing;
  typing.shown = 1;
  text.AddEffect(typing);
  Image& image = Sheet::Put<Image>(sheet.root, {0, 200}, {100, 100});
  image.color = {1, 0, 0, 0.5f};
  image.material = std::make_shared<render::Material>();
  image.material->SetFloat("_Grayscale", 1);
  sheet.DrawLayer(picture);
  picture.Read();
  const int second = int(-185 + text.Measure().x / 2);
  EXPECT_EQ(at(-185, 0).r, 1);
  EXPECT_EQ(at(second, 0).r, 0);
  EXPECT_NEAR(at(0, 200).g, 0.15f, 0.01f);
  EXPECT_FLOAT_EQ(at(0, 200).r, at(0, 200).g);

  text.RemoveEffect(typing);
  sheet.DrawLayer(picture);
  picture.Read();
  EXPECT_EQ(at(second, 0).r, 1);
}

}  // namespace
}  // namespace ui
