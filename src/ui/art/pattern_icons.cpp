/*
 * Covers a background with one white sign on a staggered, turned grid, where a row of the table
 * gives the sign's path and turn, Pattern::Paint draws it, and Patterns hands the table to other
 * code.
 */
#include "ui/art/icon.h"

// Faint patterns behind rewards: one sign, repeated from edge to edge.

namespace ui::art {

void Pattern::Paint(Drawing& d) const {
  constexpr float step = 25, sign = 0.17f;  // distance between two signs, and a sign's scale
  const Path path = this->path;
  d.Push({}, 1, degrees);
  for (int row = -4; row <= 4; ++row)
    for (int column = -4; column <= 4; ++column) {
      // Shifts odd rows by 12.5. The bit test also holds for negative rows such as -3.
      const float shift = row & 1 ? step / 2 : 0;
      // Turns each sign back by a third of the grid's turn: with 45 degrees, it stands at 45 - 15
      // = 30.
      d.Push({float(column) * step + shift, float(row) * step}, sign, -degrees / 3);
      d.Line(path, 11, core::Color::White);
      d.Pop();
    }
  d.Pop();
}

// Full circles end 0.1 beside their start, because an SVG arc with equal ends draws nothing.
static constexpr Pattern kPatterns[] = {
    {"PatternBag", "M-32 -12H32L40 42H-40ZM-18 -12Q-18 -42 0 -42Q18 -42 18 -12"},
    {"PatternBooster", "M10 -44L-26 8H0L-10 44L26 -8H0Z"},
    {"PatternCard", "M-24 -38H24Q32 -38 32 -30V30Q32 38 24 38H-24Q-32 38 -32 30V-30Q-32 -38 -24 -38Z", 45},
    {"PatternCharacter", "M0 -44A18 18 0 1 1 -0.1 -44ZM-36 42Q-36 6 0 6Q36 6 36 42Z", 45},
    {"PatternCurrency", "M0 -38A38 38 0 1 1 -0.1 -38ZM0 -16A16 16 0 1 1 -0.1 -16Z"},
    {"PatternEnergyDrink", "M-10 -44H10V-24Q24 -18 24 -4V42H-24V-4Q-24 -18 -10 -24Z"},
    {"PatternSkin", "M-16 -38Q0 -26 16 -38L42 -22L32 0L22 -6V40H-22V-6L-32 0L-42 -22Z", 45},
    {"PatternString", "M-40 -14H40M-40 14H40M-14 -40V40M14 -40V40"},
    {"PatternSurprise", "M-18 -18Q-18 -42 2 -42Q24 -42 24 -20Q24 -4 2 6V16M2 38V40", 45},
    {"PatternTicket", "M-42 -26H42V-10A10 10 0 0 0 42 10V26H-42V10A10 10 0 0 0 -42 -10Z"},
    {"PatternTitles", "M-38 30L-44 -18L-22 0L0 -34L22 0L44 -18L38 30Z"},
};

const std::span<const Pattern> Patterns = kPatterns;

}  // namespace ui::art
