/*
 * Paints a target, a barrel, a football, a bomb and a box with that bomb on it. The painters work
 * from back to front around (0, 0), because a later shape covers an earlier one. They have the
 * signature that Icon asks for, so the table at the end refers to them directly, and PaintBombBox
 * reuses PaintBomb at half size.
 */
#include "ui/art/icon.h"

// Targets, barrels and other things that events are played with.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

void PaintTarget(Drawing& d) {
  // The rings are full discs, so they have to be listed from the largest to the smallest. The
  // first, dark one shows as a rim of 46 - 42 = 4.
  constexpr std::pair<float, uint32_t> rings[] = {{46, 0x8E1424}, {42, 0xF04A58}, {33, 0xFFFFFF},
                                                  {24, 0xF04A58}, {15, 0xFFFFFF}, {7, 0xF04A58}};
  for (const auto& [radius, color] : rings) d.Paint(Path().Circle({0, 0}, radius), Rgb(color));
  d.Line("M-31 -22A38 38 0 0 1 -6 -38", 4, Color::White, 0.6f);
  // The ball has coordinates of its own that shrink to 0.36, so its radius of 47 becomes about 17.
  d.Push({17, 14}, 0.36f);
  d.Paint(Path().Circle({0, 0}, 47), Rgb(0x4E6B00));
  d.PaintRadial(Path().Circle({0, 0}, 41), {-15, -17}, 70, {Rgb(0xF6FF8A), Rgb(0xA8D41A)});
  d.Line("M-31 -17Q0 0 -13 37M31 17Q4 -2 17 -35", 6.5f, Color::White);
  d.Pop();
}

void PaintBarrel(Drawing& d) {
  const Color line = Rgb(0x5A2A0C);
  d.PaintAndLine("M-26 -42H26Q40 0 26 42H-26Q-40 0 -26 -42Z", {Rgb(0xE39A55), Rgb(0x9A4F1C)}, 5, line);
  d.Line("M-11 -40Q-17 0 -11 40M11 -40Q17 0 11 40", 3, line, 0.55f);
  // The hoops widen from 30.5 to 33.5 to follow the bulge of the barrel's sides.
  d.PaintAndLine("M-30.5 -27H30.5L33.5 -15H-33.5ZM-33.5 15H33.5L30.5 27H-30.5Z",
                 {Rgb(0xC9D3E6), Rgb(0x74839F)}, 3.5f, Rgb(0x3C4E78));
  d.Line("M-23 -36Q-28 -30 -28 -30", 5, Color::White, 0.6f);
}

void PaintFootball(Drawing& d) {
  d.Paint(Path().Circle({0, 0}, 47), Rgb(0x26324F));
  d.PaintRadial(Path().Circle({0, 0}, 42), {-14, -16}, 72, {Color::White, Rgb(0xC3CFE4)});
  const Color dark = Rgb(0x26324F);
  d.Paint("M0 -17L16 -5L10 14H-10L-16 -5Z", dark);
  d.Line("M0 -17V-33M16 -5L32 -11M10 14L20 29M-10 14L-20 29M-16 -5L-32 -11", 4.5f, dark);
  d.Paint(
      "M-13 -40Q0 -44 13 -40L0 -30ZM41 -8Q42 8 36 20L29 5ZM26 32Q16 41 5 42L14 28ZM-26 32Q-16 41 -5 42L-14 "
      "28Z"
      "M-41 -8Q-42 8 -36 20L-29 5Z",
      dark);
}

void PaintBomb(Drawing& d) {
  const Color line = Rgb(0x0B1022);
  // Fuse, spark and cap come before the body, whose disc then covers the cap's lower end.
  d.Line("M16 -22Q24 -42 38 -36", 7, line).Line("M16 -22Q24 -42 38 -36", 3.5f, Rgb(0xE9D7A8));
  d.PaintAndLine(Path().Star({39, -35}, 7, 12, 5), {Rgb(0xFFF3A0), Rgb(0xFF6A1A)}, 2.5f, Rgb(0xA83200));
  d.PaintAndLine("M6 -30L22 -22L16 -10L0 -18Z", Rgb(0x5A6684), 4, line);
  d.Paint(Path().Circle({-6, 10}, 37), line);
  d.PaintRadial(Path().Circle({-6, 10}, 33), {-18, -4}, 60, {Rgb(0x6C7A9C), Rgb(0x151C34)});
  d.Line("M-29 0A25 25 0 0 1 -16 -13", 5, Color::White, 0.75f);
}

void PaintBombBox(Drawing& d) {
  const Color line = Rgb(0x5E1018);
  d.PaintAndLine("M-40 -26L-28 -42H28L40 -26Z", Rgb(0x1B2138), 5, line);
  d.PaintAndLine("M-40 -26H40V42H-40Z", {Rgb(0xF2655A), Rgb(0xB8232E)}, 5, line);
  d.Line("M-32 -18V34M32 -18V34", 5, Rgb(0xFFC94A));
  // The bomb's body, centred at (-6, 10), lands at (-3, 15) with a radius of 18.5.
  d.Push({0, 10}, 0.5f);
  PaintBomb(d);
  d.Pop();
}

constexpr Icon kEventIcons[] = {{"target", PaintTarget},
                                {"barrel", PaintBarrel},
                                {"football", PaintFootball},
                                {"bomb", PaintBomb},
                                {"bomb_box", PaintBombBox}};

}  // namespace

const std::span<const Icon> EventIcons = kEventIcons;

}  // namespace ui::art
