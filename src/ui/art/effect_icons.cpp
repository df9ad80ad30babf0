/*
 * Paints white lights that fade to nothing, a puff, cracks and a ribbon, each with a function that
 * keeps no state and draws around (0, 0). The table pairs a name with such a function, and
 * EffectIcons passes the table on to the code that looks icons up by name.
 */
#include "ui/art/icon.h"

// Lights, ribbons and other decorations, behind or in front of what is being celebrated. White ones are meant
// to be tinted.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

constexpr Icon kEffectIcons[] = {
    {"rays",
     [](Drawing& d) {
       // Fourteen wedges stand 25.7 degrees apart and are about 12 degrees wide, so gaps remain
       // between them. The float keeps the division from rounding the angle down.
       for (int i = 0; i < 14; ++i) {
         d.Push({}, 1, float(i) * 360 / 14);
         d.PaintRadial("M0 0L-30 -290H30Z", {}, 290,
                       {Color::White.WithAlpha(0.75f), Color::White.WithAlpha(0)});
         d.Pop();
       }
     },
     {600, 600},
     640},
    {"glow",
     [](Drawing& d) {
       // The stop at 0.4 lies below the 0.54 of a straight fade, which gathers the light in the
       // middle.
       d.PaintRadial(Path().Circle({0, 0}, 50), {}, 50,
                     {{0, Color::White.WithAlpha(0.9f)},
                      {0.4f, Color::White.WithAlpha(0.42f)},
                      {1, Color::White.WithAlpha(0)}});
     },
     {100, 100},
     128},
    {"sparkle",
     [](Drawing& d) {
       d.PaintRadial(Path().Circle({0, 0}, 34), {}, 34,
                     {Color::White.WithAlpha(0.6f), Color::White.WithAlpha(0)});
       d.Paint("M0 -48Q5 -5 48 0Q5 5 0 48Q-5 5 -48 0Q-5 -5 0 -48Z", Color::White);
     }},
    {"puff",
     [](Drawing& d) {
       const Path cloud =
           Path().Circle({-20, 6}, 22).Circle({8, -12}, 28).Circle({26, 10}, 20).Circle({2, 16}, 24);
       d.Paint(cloud, {{0, Color::White}, {0.55f, Color::White}, {1, Rgb(0xE6DCD4)}});
     }},
    {"cracks",
     [](Drawing& d) {
       d.Line(
           "M4 -4L16 -18L12 -28L24 -44M16 -18L30 -14L47 -22M4 -4L-10 -16L-8 -30L-20 -46M-10 -16L-28 -14L-46 "
           "-26"
           "M4 -4L-4 12L-18 18L-22 34L-38 44M-4 12L8 24L6 36L14 47M8 24L26 22L44 34M26 22L34 8L48 6",
           2.2f, Color::White);
     }},
    {"ribbon",
     [](Drawing& d) {
       // The tails come first because the band covers their inner ends, from x 160 to 205.
       d.Paint("M-250 -22H-160V38H-250L-226 8ZM250 -22H160V38H250L226 8Z", {Rgb(0xD9303E), Rgb(0x8E1424)});
       d.PaintAndLine("M-205 -38H205V22H-205Z", {Rgb(0xFF7B7B), Rgb(0xD9303E)}, 4, Rgb(0x8E1424));
     },
     {510, 84}},
};

}  // namespace

const std::span<const Icon> EffectIcons = kEffectIcons;

}  // namespace ui::art
