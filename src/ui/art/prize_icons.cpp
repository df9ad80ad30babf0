#include "ui/art/icon.h"

// What players own, win and buy.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

void PaintCoin(Drawing& d) {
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
  d.Line(handles, 15, Rgb(0x9A5B00)).Line(handles, 8, Rgb(0xF5B21E));
  d.PaintAndLine("M-32 -44H32V-8Q32 22 0 27Q-32 22 -32 -8Z", {Rgb(0xFFE98E), Rgb(0xF0A000)}, 5,
                 Rgb(0x9A5B00));
  d.Line("M-20 -36V-8Q-19 6 -10 12", 6, Color::White, 0.75f);
  d.PaintAndLine("M-8 26H8V38H24V50H-24V38H-8Z", Rgb(0xE39A00), 5, Rgb(0x9A5B00));
  d.Pop();
}

constexpr Icon Table[] = {
    {"coin", PaintCoin},
    {"gem", PaintGem},
    {"trophy", PaintTrophy},
};

}  // namespace

const std::span<const Icon> PrizeIcons = Table;

}  // namespace ui::art
