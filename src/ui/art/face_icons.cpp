/*
 * Paints round faces and a raised thumb. Each face begins with PaintHead, since its disc would
 * cover whatever was painted before, and then adds its features, either through PaintEyes and
 * PaintGrin or as paths of its own. The functions keep no state and share the same coordinates, so
 * a feature that moves has to be checked against the others.
 */
#include "ui/art/icon.h"

// What players send each other.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

const Color Brown = Rgb(0x5A2A00);

void PaintHead(Drawing& d, const Fill& fill = {Rgb(0xFFF08A), Rgb(0xFFB81E)}) {
  d.PaintAndLine(Path().Circle({0, 0}, 44), fill, 5, Rgb(0xA85A00));
  d.Line("M-30 -20Q-22 -34 -8 -37", 5, Color::White, 0.6f);
}
// Both highlights are shifted by 2 to the right, not mirrored, so the light seems to come from one
// side.
void PaintEyes(Drawing& d) {
  for (const float x : {-15.f, 15.f}) {
    d.Paint(Path().Ellipse({x, -8}, {6, 9}), Brown);
    d.Paint(Path().Circle({x + 2, -12}, 2.5f), Color::White);
  }
}
void PaintGrin(Drawing& d) {
  d.Paint("M-24 6H24Q22 32 0 32Q-22 32 -24 6Z", Brown).Paint("M-21 8H21L20 14H-20Z", Color::White);
  d.Paint("M-12 27Q0 18 12 27Q6 32 0 32Q-6 32 -12 27Z", Rgb(0xFF6B6B));
}

constexpr Icon Table[] = {
    {"smile",
     [](Drawing& d) {
       PaintHead(d);
       PaintEyes(d);
       d.Line("M-20 14Q0 32 20 14", 6, Brown);
     }},
    {"laugh",
     [](Drawing& d) {
       PaintHead(d);
       d.Line("M-25 -7Q-16 -19 -7 -7M7 -7Q16 -19 25 -7", 6, Brown);
       PaintGrin(d);
     }},
    {"wink",
     [](Drawing& d) {
       PaintHead(d);
       // The left eye repeats the ellipse of PaintEyes, which can't paint a single eye.
       d.Paint(Path().Ellipse({-15, -8}, {6, 9}), Brown)
           .Line("M7 -6Q16 -14 25 -6M-18 14Q4 32 22 10", 6, Brown);
     }},
    {"cry",
     [](Drawing& d) {
       PaintHead(d);
       PaintEyes(d);
       d.Line("M-16 24Q0 10 16 24", 6, Brown);
       d.PaintAndLine("M-22 4Q-32 18 -22 22Q-12 18 -22 4Z", Rgb(0x7FD0FF), 2.5f, Rgb(0x1779E8));
     }},
    {"angry",
     [](Drawing& d) {
       PaintHead(d, {Rgb(0xFFA070), Rgb(0xE8402A)});
       PaintEyes(d);
       // The brows overlap the tops of the eyes, which gives the glare, so they come after them.
       d.Line("M-27 -24L-8 -15M27 -24L8 -15", 7, Brown).Line("M-15 24Q0 13 15 24", 6, Brown);
     }},
    {"wow",
     [](Drawing& d) {
       PaintHead(d);
       PaintEyes(d);
       d.Line("M-23 -26Q-16 -31 -9 -27M23 -26Q16 -31 9 -27", 4, Brown);
       d.Paint(Path().Ellipse({0, 20}, {9, 12}), Brown);
     }},
    {"cool",
     [](Drawing& d) {
       PaintHead(d);
       d.Line("M-36 -13H36", 5, theme::Navy);
       d.Paint("M-32 -15H-3V-8Q-4 6 -17 6Q-31 6 -32 -8ZM3 -15H32V-8Q31 6 17 6Q4 6 3 -8Z",
               {Rgb(0x2F7BFF), theme::Navy});
       d.Line("M-26 -10L-18 -2M9 -10L17 -2", 3, Color::White, 0.6f).Line("M-14 20Q4 28 18 15", 6, Brown);
     }},
    {"love",
     [](Drawing& d) {
       PaintHead(d);
       // The chained calls form one statement, so they fit a loop without braces. Pop has to close
       // each turn, or the second heart would build on the first one's place and scale.
       for (const float x : {-16.f, 16.f})
         d.Push({x, -9}, 0.34f)
             .Paint("M0 34C-56 -2 -32 -36 -12 -32Q-3 -30 0 -21Q3 -30 12 -32C32 -36 56 -2 0 34Z",
                    Rgb(0xE8304A))
             .Pop();
       PaintGrin(d);
     }},
    {"thumbs_up",
     [](Drawing& d) {
       d.PaintAndLine(
           "M-16 -2L4 -40Q20 -40 15 -18L12 -8H34Q42 -6 38 4Q40 12 34 16Q34 24 28 27Q26 35 16 35H-16Z",
           {Rgb(0xFFF08A), Rgb(0xFFB81E)}, 5, Rgb(0xA85A00));
       d.PaintAndLine(Path().Box({-40, -6, 24, 46}, 6), Tone::Blue.Fill(), 5, Tone::Blue.line);
     }},
};

}  // namespace

const std::span<const Icon> FaceIcons = Table;

}  // namespace ui::art
