/*
 * Builds heads in layers from a Portrait, either a given one or one made up from a number.
 * ProvidePortrait registers two sprites for a given Portrait: the head alone through Draw, and the
 * head on a shard through PaintShardOf. PortraitShapes lists the made-up ones, where PaintPortrait
 * fills a Portrait from a seeded random sequence and passes it to the same Draw. PaintSignature
 * uses such a sequence for a written name. The number is the seed, so the order of random calls is
 * part of the result.
 */
#include "engine/core/random.h"
#include "engine/ui/sprite.h"
#include "ui/art/icon.h"
#include "ui/art/portrait.h"

// Heads of players, with skin, hair, headband and shirt. They reach down to the lower edge, to fit frames and
// cards. Players' signatures are here, too.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

using Paint = Portrait::Paint;
// PaintPortrait picks from these tables by remainder, so adding, removing or moving an entry
// changes the faces that existing numbers give.
constexpr Paint Skins[] = {{Rgb(0xF6C79E), Rgb(0xD08A5E), Rgb(0x7A3B22)},
                           {Rgb(0xC98A5E), Rgb(0x935634), Rgb(0x4A2414)},
                           {Rgb(0x96603F), Rgb(0x643A24), Rgb(0x33190F)}};
constexpr Paint Hairs[] = {{Rgb(0x6B4128), Rgb(0x3A2014), Rgb(0x1D0E08)},
                           {Rgb(0x3B3340), Rgb(0x1D1824), Rgb(0x0B080F)},
                           {Rgb(0xF7CF6A), Rgb(0xC98A2C), Rgb(0x6A4210)},
                           {Rgb(0xD0693A), Rgb(0x94401C), Rgb(0x4E1E0A)}};
constexpr Tone Clothes[] = {Tone::Serve,    Tone::Gold,   Tone::Blue,  Tone::Stamina,
                            Tone::Forehand, Tone::Violet, Tone::Silver};

bool IsLong(Haircut cut) {
  return cut == Haircut::Long || cut == Haircut::Tail || cut == Haircut::Bun || cut == Haircut::Bob;
}

void PaintHair(Drawing& d, const Paint& hair, Haircut cut, bool behind) {
  const Fill fill{hair.light, hair.dark};
  // Draw calls this twice: first for the hair that shirt, neck and head must cover, then for the
  // hair over the face. Short, Curls and Quiff have nothing behind the head.
  if (behind) {
    if (cut == Haircut::Long)
      d.PaintAndLine("M-31 -14Q-40 22 -31 32H31Q40 22 31 -14Z", hair.dark, 3, hair.line);
    if (cut == Haircut::Tail)
      d.PaintAndLine("M22 -26Q46 -30 44 -2Q43 18 34 24Q34 2 24 -8Z", fill, 3, hair.line);
    if (cut == Haircut::Bob)
      d.PaintAndLine("M-31 -14Q-42 14 -30 27H30Q42 14 31 -14Z", hair.dark, 3, hair.line);
    if (cut == Haircut::Afro)
      for (const core::Vector2 at :
           {core::Vector2{-33, -6}, {33, -6}, {-36, -21}, {36, -21}, {-28, -35}, {28, -35}})
        d.PaintAndLine(Path().Circle(at, 13), fill, 3, hair.line);
    if (cut == Haircut::Bun) d.PaintAndLine(Path().Circle({21, -36}, 12), fill, 3, hair.line);
    return;
  }
  if (cut == Haircut::Curls || cut == Haircut::Afro) {
    // The patch after the circles has no outline and hides the inner parts of theirs, so they read
    // as one mass. The return skips the shine that the other cuts get at the end.
    for (const core::Vector2 at : {core::Vector2{-26, -21}, {26, -21}, {-18, -32}, {18, -32}, {0, -36}})
      d.PaintAndLine(Path().Circle(at, 11.5f), fill, 3, hair.line);
    d.Paint("M-29 -15Q-28 -40 0 -41Q28 -40 29 -15Q14 -26 0 -26Q-14 -26 -29 -15Z", {hair.light, hair.dark});
    return;
  }
  if (cut == Haircut::Short)
    d.PaintAndLine("M-24 -33Q-23 -48 -11 -45Q-6 -53 3 -47Q12 -52 16 -45Q25 -45 25 -32Z", fill, 3, hair.line);
  if (IsLong(cut)) {  // a fringe swept to one side, and locks beside the face
    // The y where the locks end: 23 for a bob, 13 for the other long cuts. Their inner edges start
    // to curve 10 units higher.
    const float tip = cut == Haircut::Bob ? 23.f : 13.f;
    Path outline;
    outline.MoveTo({-31, tip}).CurveTo({-38, -44}, {0, -45}).CurveTo({38, -44}, {31, tip});
    outline.CurveTo({24, tip - 10}, {24.5f, -5}).CurveTo({20, -14}, {7, -17}).CurveTo({-6, -20}, {-13, -26});
    outline.CurveTo({-21, -18}, {-24, -6}).CurveTo({-24, tip - 10}, {-31, tip}).Close();
    d.PaintAndLine(outline, fill, 3, hair.line);
  } else {
    d.PaintAndLine("M-30 -8Q-36 -44 0 -45Q36 -44 30 -8Q27 -22 16 -26Q0 -30 -16 -26Q-27 -22 -30 -8Z", fill, 3,
                   hair.line);
  }
  if (cut == Haircut::Quiff)
    d.PaintAndLine("M-25 -25Q-31 -47 -6 -49Q4 -54 16 -50Q32 -50 28 -33Q21 -25 13 -26Q-4 -36 -25 -25Z", fill,
                   3, hair.line);
  d.Line("M-17 -35Q-8 -40 2 -40", 3.5f, Color::White, 0.3f);
}

// The full shape follows the jaw that Draw gives the head, so change both together. It also covers
// the place of the mouth, which Draw must therefore paint later. The flags are independent: with
// both set, the beard hides the stubble.
void PaintBeard(Drawing& d, const Portrait& who) {
  const Paint& hair = who.Hair;
  constexpr const char* full = "M-30 -8Q-31 26 0 26Q31 26 30 -8Q27 8 16 8Q8 5 0 7Q-8 5 -16 8Q-27 8 -30 -8Z";
  if (who.Stubble) d.Paint(full, hair.dark, 0.3f);
  if (who.Beard) d.PaintAndLine(full, {hair.light, hair.dark}, 2, hair.line);
  if (who.Goatee)
    d.PaintAndLine("M-12 11Q-11 6.5 0 7Q11 6.5 12 11Q13 27 0 27Q-13 27 -12 11Z", {hair.light, hair.dark},
                   1.5f, hair.line);
}

void Draw(Drawing& d, const Portrait& who) {
  const auto &skin = who.Skin, &hair = who.Hair, &shirt = who.Shirt;
  const auto& band = who.Band;
  const Haircut cut = who.Cut;
  d.Push({0, 4}, 0.93f);  // leaves some room above the hair
  PaintHair(d, hair, cut, true);
  // The lower edge at y = 56 lands at 0.93 * 56 + 4, about 56. A sprite 100 units high ends at 50,
  // so the outline along the bottom stays out of sight.
  d.PaintAndLine("M-42 56Q-42 30 -14 27H14Q42 30 42 56Z", {shirt.light, shirt.dark}, 3.5f, shirt.line);
  d.PaintAndLine("M-11 16V29Q0 38 11 29V16Z", skin.dark, 3, skin.line);
  for (const float side : {-1.f, 1.f})
    d.PaintAndLine(Path().Circle({side * 30, -3}, 6.5f), skin.dark, 3, skin.line);
  d.PaintAndLine("M-30 -10Q-30 -40 0 -40Q30 -40 30 -10Q31 26 0 26Q-31 26 -30 -10Z",
                 {skin.light, core::Lerp(skin.light, skin.dark, 0.35f)}, 3.5f, skin.line);
  PaintBeard(d, who);
  PaintHair(d, hair, cut, false);
  // Comes after the front hair, because the band lies over it.
  if (band) {
    d.PaintAndLine("M-31 -22Q0 -38 31 -22V-12Q0 -27 -31 -12Z", {band->light, band->dark}, 2.5f, band->line);
  }
  for (const float side : {-1.f, 1.f}) {
    d.Paint(Path().Ellipse({side * 11.5f, 0}, {4.3f, 6}), Rgb(0x22131A));
    d.Paint(Path().Ellipse({side * 11.5f, 2}, {2.9f, 3.4f}), who.Eyes);
    // The offset of 1.4 is not multiplied by side, so both eyes catch the light on the same side:
    // at x = -10.1 and 12.9.
    d.Paint(Path().Circle({side * 11.5f + 1.4f, -2.4f}, 1.7f), Color::White);
    d.Line(side < 0 ? "M-17 -10Q-12 -13 -7 -10" : "M17 -10Q12 -13 7 -10", 2.8f, hair.dark);
    if (who.Lashes || IsLong(cut))
      d.Line(side < 0 ? "M-15 -3L-19 -5.5M-15.5 -0.5L-19.5 -1" : "M15 -3L19 -5.5M15.5 -0.5L19.5 -1", 1.5f,
             Rgb(0x22131A));
    if (who.Freckles)
      for (const core::Vector2 at : {core::Vector2{15, 7}, {19, 5.5f}, {23, 7}, {17, 10}, {21, 10}})
        d.Paint(Path().Circle({side * at.x, at.y}, 0.9f), skin.dark);
    if (who.Earrings) d.Line(Path().Circle({side * 32, 7}, 3.6f), 2, Rgb(0xFFC83A));
    d.Paint(Path().Ellipse({side * 19, 9}, {5, 3.2f}), Rgb(0xFF5A5A), 0.3f);
  }
  d.Paint("M-9 11Q0 14 9 11Q7 20 0 20Q-7 20 -9 11Z", Rgb(0x7A2430))
      .Paint("M-7.5 12Q0 14.5 7.5 12L6.5 14.5H-6.5Z", Color::White);
  if (who.Moustache)
    d.PaintAndLine("M0 7Q7 3.5 15 8Q9 13.5 0 11Q-9 13.5 -15 8Q-7 3.5 0 7Z", {hair.light, hair.dark}, 1.5f,
                   hair.line);
  if (who.Glasses)
    d.Line(Path("M-3 -1Q0 -3 3 -1M-21 -1L-29 -3M21 -1L29 -3").Circle({-12, 0}, 9).Circle({12, 0}, 9), 2.4f,
           Rgb(0x173A8A));
  d.Pop();
}

// A random face. The same `kind` always gives the same face.
void PaintPortrait(Drawing& d, const Tone&, uint32_t kind) {
  core::SeededRandom random{int32_t(kind)};
  // The cast to an unsigned type comes before the remainder, so the index stays within the table
  // even for a negative number.
  const auto pick = [&](const auto& from) { return from[size_t(random.Next()) % std::size(from)]; };
  const auto clothes = [&] {
    const Tone tone = pick(Clothes);
    return Paint{tone.light, tone.dark, tone.line};
  };
  Portrait who;
  who.Skin = pick(Skins);
  who.Hair = pick(Hairs);
  who.Shirt = clothes();
  who.Band = clothes();
  who.Cut = pick(std::array{Haircut::Short, Haircut::Long, Haircut::Tail, Haircut::Curls, Haircut::Quiff});
  // Numbers such as 3, 7 and 11 get no band. It is picked all the same and dropped here, so the
  // cut comes from the same place in the sequence either way.
  if (kind % 4 == 3) who.Band.reset();
  Draw(d, who);
}

// Loops like letters, the first one the largest, and a stroke below them.
void PaintSignature(Drawing& d, const Tone&, uint32_t kind) {
  core::SeededRandom random{int32_t(kind)};
  const int letters = 4 + random.Next() % 3;
  // The first letter is 1.5 steps wide. With 4 letters, a step is 16.5 and the name runs from -42
  // to 32.25; with 6, a step is 11 and it ends at 29.5.
  const float step = 66.f / float(letters);
  core::Vector2 at{-42, 8};
  Path name;
  name.MoveTo(at);
  for (int i = 0; i < letters; ++i) {
    // The first letter is high without using up a random number, since || stops early.
    const bool isHigh = i == 0 || random.Next() % 3 == 0;
    const float width = i == 0 ? 1.5f * step : step, height = i == 0 ? 40 : isHigh ? 27 : 11;
    const core::Vector2 top = at + core::Vector2{0.75f * width, -height}, next = at + core::Vector2{width, 0};
    // Rises to the right and reaches the top moving left; the next curve leaves the top leftwards
    // and comes down to the baseline moving right. So each letter closes a loop and joins the next
    // without a corner.
    name.CurveTo(at + core::Vector2{width, 0}, top + core::Vector2{0.5f * width, 0}, top);
    name.CurveTo(top - core::Vector2{0.55f * width, 0}, next - core::Vector2{0.9f * width, 0}, next);
    at = next;
  }
  name.CurveTo({48, 10}, {44, 24}, {-8, 21}).CurveTo({-52, 19}, {-20, 30}, {40, 27});
  d.Push({0, 4}, 1, -7).Line(name, 2.3f, Color::White).Pop();
}

// A shard in the colours of the character's shirt, with the character's head on it.
void PaintShardOf(Drawing& d, const Portrait& who) {
  const Paint& paint = who.Shirt;
  // Relies on an entry named "shard" in GearShapes. The shirt's line colour fills both the third
  // and the fourth place of the tone.
  std::ranges::find(GearShapes, std::string_view("shard"), &Shape::name)
      ->paint(d, {paint.light, paint.dark, paint.line, paint.line}, 0);
  // Together with Draw's own shift and scale, the shirt's lower edge lands at 22 + 0.5 * 56 = 50,
  // the lower edge of the sprite.
  d.Push({14, 22}, 0.5f);
  Draw(d, who);
  d.Pop();
}

constexpr Shape kPortraitShapes[] = {
    {"signature", PaintSignature, Tone::Blue}, {"portrait", PaintPortrait, Tone::Blue},
    {"character", PaintPortrait, Tone::Blue},  {"player", PaintPortrait, Tone::Blue},
    {"avatar", PaintPortrait, Tone::Blue},
};

}  // namespace

const std::span<const Shape> PortraitShapes = kPortraitShapes;

void ProvidePortrait(std::string_view name, const Portrait& portrait) {
  const auto provide = [&](const char* kind, void (*paint)(Drawing&, const Portrait&)) {
    // Both inner lambdas capture by value. They hold copies of the portrait and the paint
    // function, so the caller's Portrait may be gone by the time the sprite is made or drawn.
    Sprites::Provide(kind + std::string(name), [=] {
      return std::make_shared<Sprite>(core::Vector2{100, 100}, [=](Drawing& d) { paint(d, portrait); });
    });
  };
  provide("portrait_", Draw);
  provide("shard_", PaintShardOf);
}

}  // namespace ui::art
