#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/bar.h"
#include "engine/ui/canvas.h"
#include "engine/ui/drawing.h"
#include "engine/ui/image.h"
#include "engine/ui/kept_picture.h"
#include "engine/ui/text.h"

// Compares a popup that is put together from widgets with its reference picture.

namespace ui {
namespace {

using core::Color;
using core::Vector2;

Color Hex(std::string_view hex) { return *Color::ParseHex(hex); }

struct Paint {
  Color light, dark, base, line;
};
const Paint GreenPaint{Hex("#9BEF2F"), Hex("#3DB818"), Hex("#23800C"), Hex("#1A6A0A")};
const Paint BluePaint{Hex("#4CC2FF"), Hex("#1779E8"), Hex("#0B4FA8"), Hex("#0B4FA8")};
const Paint RedPaint{Hex("#FF7B7B"), Hex("#D9303E"), Hex("#8E1424"), Hex("#8E1424")};
const Color Navy = Hex("#0A2358"), Ink = Hex("#0B1F4B"), Night = Hex("#06183F");

void ProvideSprites() {
  const auto provide = [](const char* name, Vector2 size, std::function<void(Drawing&)> draw) {
    Sprites::Provide(name, [=] { return std::make_shared<Sprite>(size, draw); });
  };
  provide("gem", {100, 92}, [](Drawing& d) {
    d.PaintAndLine("M-46 -12L-24 -40H24L46 -12L0 42Z", {Hex("#8CFF9A"), Hex("#17B84A")}, 5, Hex("#0A6B2A"));
    d.Paint("M-21 -12H21L0 30Z", Color::White, 0.35f);
  });
  provide("coin", {100, 100}, [](Drawing& d) {
    d.Paint(Path().Circle({0, 3}, 46), Hex("#B86B00"));
    d.Paint(Path().Circle({0, -2}, 43), {Hex("#FFE98E"), Hex("#F5A800")});
    d.Line(Path().Circle({0, -2}, 28), 6, Hex("#C97A00"));
    d.Line("M-29 -20A36 36 0 0 1 -5 -37", 5, Color::White, 0.7f);
  });
  provide("trophy", {106, 106}, [](Drawing& d) {
    const Path handles = "M-30 -34H-46Q-46 2 -22 6M30 -34H46Q46 2 22 6";
    d.Line(handles, 15, Hex("#9A5B00")).Line(handles, 8, Hex("#F5B21E"));
    d.PaintAndLine("M-32 -44H32V-8Q32 22 0 27Q-32 22 -32 -8Z", {Hex("#FFE98E"), Hex("#F0A000")}, 5,
                   Hex("#9A5B00"));
    d.Line("M-20 -36V-8Q-19 6 -10 12", 6, Color::White, 0.75f);
    d.PaintAndLine("M-8 26H8V38H24V50H-24V38H-8Z", Hex("#E39A00"), 5, Hex("#9A5B00"));
  });
  provide("rays", {600, 600}, [](Drawing& d) {
    for (int i = 0; i < 14; ++i) {
      d.Push({}, 1, float(i) * 360 / 14);
      d.PaintRadial("M0 0L-30 -290H30Z", {}, 290, {Color::White.WithAlpha(0.75f), Color::White.WithAlpha(0)});
      d.Pop();
    }
  });
  provide("cross", {60, 60}, [](Drawing& d) { d.Line("M-20 -20L20 20M20 -20L-20 20", 14, Color::White); });
  provide("clock", {60, 60}, [](Drawing& d) {
    d.PaintAndLine(Path().Circle({0, 0}, 24), Color::White, 7, Hex("#4CC2FF")).Line("M0 -13V0L9 6", 6, Navy);
  });
}

// Creates a widget whose middle is at `at` in its parent.
template <class T>
T& Put(const core::Behaviour& parent, Vector2 at, Vector2 size) {
  RectTransform& rect = RectTransform::Create("widget", &parent.GetTransform());
  rect.SetOffset(at);
  rect.SetSize(size);
  return rect.GetObject().Add<T>();
}

Image& PutSurface(const core::Behaviour& parent, Vector2 at, Vector2 size, const Surface& surface) {
  Image& image = Put<Image>(parent, at, size);
  image.surface = surface;
  return image;
}

Image& PutSprite(const core::Behaviour& parent, Vector2 at, float size, const char* name) {
  Image& image = Put<Image>(parent, at, {size, size});
  image.sprite = Sprites::Find(name);
  image.preserveAspect = true;
  return image;
}

Text& PutText(const core::Behaviour& parent, Vector2 at, Vector2 room, std::string_view words, float size,
              Color color) {
  Text& text = Put<Text>(parent, at, room);
  text.SetStyle({.font = &Font::Black(), .size = size, .wrap = TextStyle::Wrap::Late});
  text.SetText(words);
  text.look.fill = color;
  return text;
}

void Title(Text& text) {
  text.look = {.fill = {Color::White, Hex("#CFE4FF")},
               .outline = 6,
               .outlineColor = Navy,
               .shadow = 6,
               .shadowColor = Navy.WithAlpha(0.75f)};
}

Image& PutButton(const core::Behaviour& parent, Vector2 at, Vector2 size, const Paint& paint,
                 std::string_view caption) {
  Image& button =
      PutSurface(parent, at, size, Surface({paint.light, paint.dark}, 28).Base(10, paint.base).Gloss(0.25f));
  Text& text = PutText(button, {}, size - Vector2{60, 20}, caption, 60, Color::White);
  text.look = {.fill = Color::White,
               .outline = 4,
               .outlineColor = paint.line,
               .shadow = 5,
               .shadowColor = paint.line.WithAlpha(0.75f)};
  return button;
}

void PutPrize(const core::Behaviour& parent, Vector2 at, const Paint& paint, const char* sprite,
              std::string_view amount, std::string_view name) {
  Image& card =
      PutSurface(parent, at, {270, 330}, Surface({paint.light, paint.dark}, 32).Border(6).Shadow(14, 10));
  PutSurface(card, {0, 56}, {120, 120},
             Surface(Color::White.WithAlpha(0.01f), 60).Glow(60, Color::White.WithAlpha(0.55f)));
  PutSprite(card, {0, 62}, 150, sprite);
  PutSurface(card, {0, -119}, {258, 80}, Surface(Night.WithAlpha(0.72f)).Round(0, 26));
  PutText(card, {0, -119}, {230, 70}, name, 36, Color::White);
  Text& count = PutText(card, {0, -46}, {240, 60}, amount, 52, Color::White);
  count.look.outline = 5;
  count.look.outlineColor = Navy;
}

void BuildPopup(Canvas& canvas) {
  Image& back = Put<Image>(canvas, {}, {});
  back.GetRect().Fill();
  back.surface = Surface({Hex("#2F8BFF"), Hex("#0B2C77")});
  Image& shade = Put<Image>(canvas, {}, {});
  shade.GetRect().Fill();
  shade.color = Hex("#04112FB8");

  Image& rays = PutSprite(canvas, {0, 700}, 1400, "rays");
  rays.color = Hex("#7FD0FF90");

  Image& panel = PutSurface(canvas, {0, -80}, {1001, 1300},
                            Surface({Hex("#F7FAFF"), Hex("#CFDFF8")}, 52).Border(8).Shadow(40, 24));
  PutSurface(panel, {0, 565}, {985, 154},
             Surface({Hex("#2F7BFF"), Hex("#164FB8")}).Round(44, 0).Gloss(0.14f));
  Title(PutText(panel, {0, 565}, {760, 130}, "TOURNAMENT WON!", 76, Color::White));
  Image& close =
      PutSurface(panel, {476, 620}, {96, 96},
                 Surface({RedPaint.light, RedPaint.dark}, 28).Base(10, RedPaint.base).Gloss(0.25f));
  PutSprite(close, {}, 64, "cross");

  PutSprite(panel, {0, 786}, 330, "trophy");
  PutText(panel, {0, 412}, {880, 110}, "You beat <color=#1779E8>31 players</color> and climbed to", 44, Ink)
      .SetFont(Font::Bold());
  Image& place = PutSurface(panel, {0, 314}, {420, 92},
                            Surface({Hex("#FFF08A"), Hex("#F0A800")}, 46).Border(6).Shadow(10, 6));
  PutText(place, {}, {380, 80}, "GOLD LEAGUE", 46, Hex("#7A4300"));

  PutPrize(panel, {-305, 56}, {Hex("#FFE08A"), Hex("#F0A010")}, "coin", "2,500", "Coins");
  PutPrize(panel, {0, 56}, {Hex("#A8F0B8"), Hex("#2FA860")}, "gem", "120", "Gems");
  PutPrize(panel, {305, 56}, {Hex("#D69BFF"), Hex("#7A35E0")}, "trophy", "+35", "Trophies");

  PutText(panel, {-300, -170}, {300, 50}, "Next league", 36, Hex("#4D6390")).SetAlign(Align::Left);
  PutText(panel, {300, -170}, {300, 50}, "640/1000", 36, Ink).SetAlign(Align::Right);
  Bar& bar = Put<Bar>(panel, {0, -230}, {900, 56});
  bar.value = 0.64f;
  bar.filling = Surface({Hex("#FFE14A"), Hex("#F58A12")}, 24).Gloss(0.35f);
  bar.previous = 0.7f;

  PutButton(panel, {-237, -480}, {426, 140}, BluePaint, "SHARE");
  PutButton(panel, {237, -480}, {426, 140}, GreenPaint, "CLAIM");
  Image& chip = PutSurface(panel, {0, -312}, {330, 60}, Surface(Night.WithAlpha(0.72f), 30));
  PutSprite(chip, {-122, 0}, 50, "clock");
  PutText(chip, {20, 0}, {220, 50}, "2h 14m left", 32, Color::White);
}

struct PictureTest : core::EngineTest {
  render::Device device{{.title = "test"}};
};

TEST_F(PictureTest, PopupLooksAsItDid) {
  ProvideSprites();
  Canvas& canvas = Canvas::Create("popup");
  BuildPopup(canvas);
  ExpectLooksLike(canvas, "tests/engine/ui/popup.png");
}

}  // namespace
}  // namespace ui
