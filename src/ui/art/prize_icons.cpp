/*
 * Paints prizes and currencies, and builds the larger pictures out of the smaller ones. PaintHeap,
 * PaintPile, PaintBowl and PaintChest take a paint function and repeat it at several places and
 * scales, so one PaintCoin or PaintGem serves single icons as well as heaps and chests. Each Push
 * nests in those around it and needs its own Pop. The table pairs names with painters, and
 * PrizeIcons makes it visible to other code.
 */
#include "ui/art/icon.h"

// What players win, own and pay with.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

// Shared by the trophy, the chest's lock, the star, the title icon and the medal, so a change
// shows in all of them.
const Color GoldLine = Rgb(0x9A5B00);
Fill Gold() { return {Rgb(0xFFE98E), Rgb(0xF0A000)}; }

void PaintCoin(Drawing& d) {
  // The dark disc lies 5 units lower than the face. It shows 8 units below the face and nothing
  // above it, which gives the coin its thickness.
  d.Paint(Path().Circle({0, 3}, 46), Rgb(0xB86B00));
  d.Paint(Path().Circle({0, -2}, 43), {Rgb(0xFFE98E), Rgb(0xF5A800)});
  d.Line(Path().Circle({0, -2}, 28), 6, Rgb(0xC97A00));
  d.Line("M-29 -20A36 36 0 0 1 -5 -37", 5, Color::White, 0.7f);
}

void PaintGem(Drawing& d) {
  d.PaintAndLine("M-46 -12L-24 -40H24L46 -12L0 42Z", {Rgb(0x8CFF9A), Rgb(0x17B84A)}, 5, Rgb(0x0A6B2A));
  d.Paint("M-21 -12H21L0 30Z", Color::White, 0.35f);
  d.Line("M-44 -12H44M-21 -12L-11 -38M21 -12L11 -38", 2.5f, Rgb(0x0A6B2A), 0.35f);
}

void PaintTrophy(Drawing& d) {
  const Path handles = "M-30 -34H-46Q-46 2 -22 6M30 -34H46Q46 2 22 6";
  d.Push({0, -2}, 0.88f);
  // Two strokes of 15 and 8 leave an outline of 3.5 on each side. The cup comes next and hides the
  // open ends of the handles.
  d.Line(handles, 15, GoldLine).Line(handles, 8, Rgb(0xF5B21E));
  d.PaintAndLine("M-32 -44H32V-8Q32 22 0 27Q-32 22 -32 -8Z", Gold(), 5, GoldLine);
  d.Line("M-20 -36V-8Q-19 6 -10 12", 6, Color::White, 0.75f);
  d.PaintAndLine("M-8 26H8V38H24V50H-24V38H-8Z", Rgb(0xE39A00), 5, GoldLine);
  d.Pop();
}

// Paints three copies of a picture: two behind, a larger one in front.
void PaintHeap(Drawing& d, void (*paint)(Drawing&)) {
  for (const auto& [at, scale] :
       {std::pair(core::Vector2{-24, 14}, 0.5f), {{24, 14}, 0.5f}, {{0, -8}, 0.62f}}) {
    d.Push(at, scale);
    paint(d);
    d.Pop();
  }
}

// Paints a pyramid of copies of a picture. Each row has one copy fewer than the row below.
void PaintPile(Drawing& d, void (*paint)(Drawing&), int bottomRow, core::Vector2 foot, float size) {
  for (int row = 0; row < bottomRow; ++row)
    for (int i = 0, count = bottomRow - row; i < count; ++i) {
      // Centres the row on the foot. With size 0.38, a step is about 28: three copies stand at
      // -28, 0 and 28, the two above them at -14 and 14. The division must be in floats, or rows
      // with an even count would sit off centre.
      const float x = (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * 74 * size;
      d.Push({foot.x + x, foot.y - static_cast<float>(row) * 52 * size}, size);
      paint(d);
      d.Pop();
    }
}

void PaintBowl(Drawing& d, void (*paint)(Drawing&)) {
  d.Push({}, 0.88f);
  // The pile comes before the bowl, whose front then hides the lower part of the bottom row.
  PaintPile(d, paint, 3, {0, 4}, 0.4f);
  d.PaintAndLine("M-46 6H46Q42 42 18 44H-18Q-42 42 -46 6Z", {Rgb(0x6FB7FF), Rgb(0x2A63D8)}, 5, Rgb(0x143A8E));
  d.Line("M-34 16Q-30 30 -18 36", 5, Color::White, 0.6f);
  d.Pop();
}

void PaintChest(Drawing& d, void (*paint)(Drawing&)) {
  const Fill wood{Rgb(0xD98A45), Rgb(0x9A4F1C)};
  const Color line = Rgb(0x5A2A0C);
  d.Push({}, 0.88f);
  d.PaintAndLine("M-44 -6L-38 -38Q0 -52 38 -38L44 -6Z", wood, 5, line);
  // Must stay between the lid and the front box, so that the pile covers the one and sinks behind
  // the other.
  PaintPile(d, paint, 3, {0, 2}, 0.38f);
  d.PaintAndLine(Path().Box({-46, 6, 92, 40}, 7), wood, 5, line);
  d.Paint("M-32 9H-22V43H-32ZM22 9H32V43H22Z", Gold());
  d.PaintAndLine(Path().Box({-9, 2, 18, 20}, 4), Gold(), 4, GoldLine);
  d.Pop();
}

constexpr Icon kPrizeIcons[] = {
    {"coin", PaintCoin},
    {"coins", [](Drawing& d) { PaintHeap(d, PaintCoin); }},
    {"coin_pile",
     [](Drawing& d) {
       PaintPile(d, PaintCoin, 3, {0, 22}, 0.38f);
     }},
    {"coin_chest", [](Drawing& d) { PaintChest(d, PaintCoin); }},
    {"gem", PaintGem},
    {"gem_pair",
     [](Drawing& d) {
       for (const auto& [at, size] : {std::pair(core::Vector2{-18, -10}, 0.58f), {{18, 10}, 0.64f}}) {
         d.Push(at, size);
         PaintGem(d);
         d.Pop();
       }
     }},
    {"gems", [](Drawing& d) { PaintHeap(d, PaintGem); }},
    {"gem_pile",
     [](Drawing& d) {
       PaintPile(d, PaintGem, 3, {0, 22}, 0.4f);
     }},
    {"gem_bowl", [](Drawing& d) { PaintBowl(d, PaintGem); }},
    {"gem_chest", [](Drawing& d) { PaintChest(d, PaintGem); }},
    {"gem_treasure",
     [](Drawing& d) {
       // Shrinks the chest a second time, to 0.82 * 0.88 or about 0.72, and lifts it to make room
       // for the gems in front.
       d.Push({0, -9}, 0.82f);
       PaintChest(d, PaintGem);
       d.Pop();
       for (const float x : {-34.f, -11.f, 12.f, 35.f}) {
         // The two middle gems lie 4 units lower. Comparing floats with == works here, because x
         // holds the very literals of the list.
         d.Push({x, x == -11.f || x == 12.f ? 36.f : 32.f}, 0.3f);
         PaintGem(d);
         d.Pop();
       }
     }},
    {"trophy", PaintTrophy},
    {"star",
     [](Drawing& d) {
       d.PaintAndLine(Path().Star({0, 3}, 5, 44, 21), {Rgb(0xFFF08A), Rgb(0xF0A800)}, 6, GoldLine);
     }},
    {"crown",
     [](Drawing& d) {
       d.PaintAndLine("M-38 30L-44 -18L-22 0L0 -34L22 0L44 -18L38 30Z", {Rgb(0xFFF08A), Rgb(0xF0A800)}, 6,
                      Rgb(0x8A4B00));
       for (const float x : {-22.f, 0.f, 22.f})
         d.PaintAndLine(Path().Circle({x, 17}, 6), x == 0 ? Rgb(0x54C8FF) : Rgb(0xFF5A4A), 2.5f,
                        Rgb(0x8A4B00));
     }},
    {"flame",
     [](Drawing& d) {
       // The path spans y from -26 to 27; this stretches it to about -45 to 45.
       d.Push({0, -1}, 1.7f);
       d.Paint("M0 -26Q24 -2 17 14Q10 27 0 27Q-18 26 -18 6Q-17 -6 -8 -12Q-6 -2 -1 -2Q4 -12 0 -26Z",
               {Rgb(0xFFC93A), Rgb(0xFF4A2A)});
       d.Paint("M3 4Q14 14 6 22Q-2 27 -8 20Q-12 12 -4 8Q0 12 3 4Z", {Rgb(0xFFF6A0), Rgb(0xFFD23A)});
       d.Pop();
     }},
    {"gift",
     [](Drawing& d) {
       d.PaintAndLine(Path().Box({-36, -12, 72, 54}, 8), {Rgb(0xFF8A8A), Rgb(0xD9303E)}, 5, Rgb(0x8E1424));
       d.PaintAndLine(Path().Box({-42, -24, 84, 20}, 7), {Rgb(0xFFA0A0), Rgb(0xE84A58)}, 5, Rgb(0x8E1424));
       d.Paint("M-8 -22H8V40H-8Z", {Rgb(0xFFF08A), Rgb(0xF0A800)});
       d.Line("M0 -26Q-10 -46 -22 -40Q-30 -30 0 -26Q30 -30 22 -40Q10 -46 0 -26Z", 7, Rgb(0xFFC93A));
     }},
    {"golden_wedge",
     [](Drawing& d) {
       // The path is 43 units wide and the stroke adds 0.75 on each side, so 44.5 of the 46 units
       // given below are used.
       d.PaintAndLine("M-21.5 -47Q0 -52 21.5 -47L0 49Z", {Rgb(0xFFF6B0), Rgb(0xF0A000)}, 1.5f, Color::White);
     },
     {46, 100}},
    {"SurpriseRewardIcon",
     [](Drawing& d) {
       d.PaintAndLine(Path().Box({-38, -14, 76, 56}, 9), {Rgb(0xC08BFF), Rgb(0x6A2FE0)}, 5, Rgb(0x3B1290));
       d.PaintAndLine(Path().Box({-44, -30, 88, 22}, 8), {Rgb(0xD6B0FF), Rgb(0x8448F0)}, 5, Rgb(0x3B1290));
       d.Line("M-11 4Q-11 -7 1 -7Q13 -7 13 4Q13 11 1 16V19M1 31V32", 9, {Rgb(0xFFF08A), Rgb(0xF0A800)});
     }},
    {"TitleIcon",
     [](Drawing& d) {
       d.PaintAndLine("M-46 8L-30 2V30L-46 36L-38 22ZM46 8L30 2V30L46 36L38 22Z", Rgb(0xB8242F), 4,
                      Rgb(0x6E0F1C));
       d.PaintAndLine("M-34 -6Q0 8 34 -6V22Q0 36 -34 22Z", {Rgb(0xFF7B7B), Rgb(0xD9303E)}, 5, Rgb(0x8E1424));
       d.PaintAndLine(Path().Star({0, -18}, 5, 26, 12), Gold(), 5, GoldLine);
     }},
    {"medal",
     [](Drawing& d) {
       d.PaintAndLine("M-26 -46H-6L4 -8L-10 2ZM26 -46H6L-4 -8L10 2Z", {Rgb(0x4CC2FF), Rgb(0x1779E8)}, 4,
                      Rgb(0x0B4FA8));
       // Covers the lower ends of both ribbons, so it has to follow them.
       d.PaintAndLine(Path().Circle({0, 17}, 28), {Rgb(0xFFE98E), Rgb(0xF5A800)}, 5, GoldLine);
       d.Paint(Path().Star({0, 18}, 5, 16, 8), Rgb(0xB87400));
     }},
};

}  // namespace

const std::span<const Icon> PrizeIcons = kPrizeIcons;

}  // namespace ui::art
