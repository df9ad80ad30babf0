/*
 * Paints the pictures shown over a match from vector shapes and lists them by name in one constant
 * table. An entry pairs a name with a function that paints on a Drawing, where (0, 0) is the
 * middle and y grows downwards; a few entries add a pair of numbers for their size. Later calls
 * paint over earlier ones, so a rim or shadow comes before what lies on it. Helpers such as
 * PaintBolt, PaintBall and SpeedArc serve several entries. Other code reaches the table through
 * MatchIcons.
 */
#include "ui/art/icon.h"

// Icons that lie over a match.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

void PaintBolt(Drawing& d, const Fill& fill, Color line) {
  d.PaintAndLine("M11 -44L-29 7H-2L-11 44L29 -9H4Z", fill, 7, line);
}

// Two seams make it look like a ball.
void PaintBall(Drawing& d, const Fill& fill, Color rim, Color seams) {
  // The rim is a full disc of radius 47, and the coloured disc of 41 leaves 6 units of it showing.
  // The highlight sits up and left at (-15, -17). The farthest point of the ball is about 64 units
  // from there, so a radius of 70 covers it.
  d.Paint(Path().Circle({0, 0}, 47), rim);
  d.PaintRadial(Path().Circle({0, 0}, 41), {-15, -17}, 70, fill);
  // The seams end 35 to 39 units from the middle, so they stay within the rim at any turn.
  // "signature_ball_lines" repeats this path, so change both together.
  d.Line("M-31 -17Q0 0 -13 37M31 17Q4 -2 17 -35", 6.5f, seams);
}

void PaintAgility(Drawing& d) { d.Line("M-25 30L0 -2L25 30M-25 5L0 -27L25 5", 12, Color::White); }

void PaintServe(Drawing& d) {
  d.Paint(Path().Circle({0, -22}, 12), Color::White);
  d.Line("M-24 14L0 -2L24 14M0 0V34", 11, Color::White);
}
// PaintBackhand below is this path with each x negated. Edit them as a pair, or they stop being
// mirror images.
void PaintForehand(Drawing& d) { d.Line("M-24 30Q-31 -18 20 -14M4 -32L23 -14L6 6", 12, Color::White); }
void PaintBackhand(Drawing& d) { d.Line("M24 30Q31 -18 -20 -14M-4 -32L-23 -14L-6 6", 12, Color::White); }

// A skill that gains from one of the opponent's strokes: the stroke's icon with a plus.
template <auto PaintStroke>
void PaintCounter(Drawing& d) {
  // Shrinks the stroke and moves it up and left, which makes room for the plus at (24, 24). The
  // plus comes after Pop and so keeps its full size.
  d.Push({-8, -9}, 0.8f);
  PaintStroke(d);
  d.Pop();
  d.Line("M24 10V38M10 24H38", 10, Color::White);
}

// Returns the bow that both speed meter icons stroke: 16 short lines through 17 points of a circle
// with radius 74 around (62, 0).
Path SpeedArc() {
  Path path;
  for (int i = 0; i <= 16; ++i) {
    // Runs from -0.9 to 0.9 radians. The first point is about (16, 58) at the bottom, the middle
    // one (-12, 0) and the last (16, -58) at the top.
    const float angle = (float(i) / 16 - 0.5f) * 1.8f;
    const core::Vector2 at{62 - 74 * std::cos(angle), -74 * std::sin(angle)};
    i == 0 ? path.MoveTo(at) : path.LineTo(at);
  }
  return path;
}

constexpr Icon kMatchIcons[] = {
    {"bolt",
     [](Drawing& d) {
       PaintBolt(d, {Rgb(0xFFF07A), Rgb(0xFFC81E)}, Rgb(0x7A4300));
     }},
    {"serve_dot",
     [](Drawing& d) {
       d.Paint(Path().Circle({0, 0}, 49), theme::Shade, 0.45f);
       d.Paint(Path().Circle({0, 0}, 41), Color::White);
       d.Paint(Path().Circle({0, 0}, 34), {Rgb(0xF6FF8A), Rgb(0xB4DC1E)});
     }},
    {"ball",
     [](Drawing& d) {
       PaintBall(d, {Rgb(0xF0FF6A), Rgb(0xB4DC1E)}, Color::White, Color::White);
     }},
    {"golden_ball",  // bought with gems
     [](Drawing& d) {
       PaintBall(d, {{0, Rgb(0xFFF9C9)}, {0.5f, Rgb(0xFFD12E)}, {1, Rgb(0xF0960A)}}, Rgb(0x8A4A00),
                 Color::White);
     }},
    // A glowing ball, and the grey one that the HUD shows for players without a signature move.
    {"string_ball",
     [](Drawing& d) {
       PaintBall(d, {{0, Rgb(0xFFF7A8)}, {0.5f, Rgb(0xFFB21E)}, {1, Rgb(0xE0561A)}}, Color::White,
                 Color::White);
     }},
    {"string_ball_off",
     [](Drawing& d) {
       PaintBall(d, {Rgb(0xB9C4D8), Rgb(0x75839F)}, Color::White, Color::White);
     }},
    // The ball of a signature move. Its seams are an icon of their own, because only they turn.
    {"signature_ball",
     [](Drawing& d) {
       d.Paint(Path().Circle({0, 0}, 47), Color::White);
       d.PaintRadial(Path().Circle({0, 0}, 41), {-15, -17}, 70,
                     {{0, Rgb(0xFFF7A8)}, {0.5f, Rgb(0xFFB21E)}, {1, Rgb(0xE0561A)}});
     }},
    {"signature_ball_lines",
     [](Drawing& d) { d.Line("M-31 -17Q0 0 -13 37M31 17Q4 -2 17 -35", 6.5f, Color::White); }},
    {"flag",
     [](Drawing& d) {
       d.Line("M-20 38V-30", 10, Color::White);
       d.Paint("M-18 -32Q2 -42 14 -29Q22 -20 38 -28V9Q22 17 11 9Q0 -2 -18 8Z", Color::White);
     }},
    {"chat",
     [](Drawing& d) {
       d.Paint("M-44 -28Q-44 -42 -30 -42H30Q44 -42 44 -28V8Q44 22 30 22H-4L-26 43V22H-30Q-44 22 -44 8Z",
               Color::White);
       for (const float x : {-21.f, 0.f, 21.f}) d.Paint(Path().Circle({x, -10}, 7.5f), Rgb(0x1779E8));
     }},
    {"energy_drink",
     [](Drawing& d) {
       d.Push({0, 3}, 0.76f, 9);
       // Both dark boxes are 5 units larger on each side than the light ones below, and both come
       // first. So the outline runs around neck and can together, with no dark line between them.
       d.Paint(Path().Box({-34, -52, 68, 108}, 15), Rgb(0x053B3A));
       d.Paint(Path().Box({-26, -65, 52, 24}, 10), Rgb(0x053B3A));
       d.Paint(Path().Box({-21, -60, 42, 14}, 6), Rgb(0xDCE8FF));
       d.Paint(Path().Box({-29, -47, 58, 98}, 11),
               {{{0, Color::White}, {0.35f, Rgb(0xD5E4FF)}, {1, Rgb(0x7F9BD0)}}, 90});
       d.Paint(Path().Box({-29, -26, 58, 58}),
               {{{0, Rgb(0xFF9A4A)}, {0.4f, Rgb(0xFF5A3C)}, {1, Rgb(0xC1261E)}}, 90});
       // The label spans y from -26 to 32, so its middle is at 3. The scale multiplies with the
       // one above: 0.76 * 0.56 is about 0.43.
       d.Push({0, 3}, 0.56f);
       PaintBolt(d, Rgb(0xFFF07A), Rgb(0x8A2A00));
       d.Pop().Pop();
     }},

    // Strokes and skills, white on a coloured plate.
    {"agility", PaintAgility},
    {"speed", PaintAgility},
    {"power", [](Drawing& d) { d.Paint("M8 -40L-26 6H-4L-10 40L26 -8H4Z", Color::White); }},
    {"accuracy",
     [](Drawing& d) {
       d.Line(Path().Circle({0, 0}, 32), 8, Color::White);
       d.Paint(Path().Circle({0, 0}, 14), Color::White);
     }},
    {"stamina",
     [](Drawing& d) {
       d.Paint("M0 34C-56 -2 -32 -36 -12 -32Q-3 -30 0 -21Q3 -30 12 -32C32 -36 56 -2 0 34Z", Color::White);
     }},
    {"serve", PaintServe},
    {"volley",
     [](Drawing& d) {
       d.Line("M-32 12H32M-32 30H32M-20 12V34M0 12V34M20 12V34", 6, Color::White);
       d.Paint(Path().Circle({13, -18}, 13), Color::White);
       d.Line("M-28 -26L-14 -22M-30 -12L-14 -13", 7, Color::White);
     }},
    {"forehand", PaintForehand},
    {"backhand", PaintBackhand},
    {"serve_counter", PaintCounter<PaintServe>},
    {"forehand_counter", PaintCounter<PaintForehand>},
    {"backhand_counter", PaintCounter<PaintBackhand>},
    {"smash", [](Drawing& d) { d.Line("M-20 -32Q18 -28 12 22M-8 6L12 28L29 3", 12, Color::White); }},
    {"lucky",
     [](Drawing& d) {
       d.Line("M4 8Q8 26 18 34", 8, Color::White);
       for (int i = 0; i < 4; ++i) {
         d.Push({0, -4}, 1, float(i) * 90 + 45);
         d.Paint("M0 0C-26 -10 -18 -34 0 -24C18 -34 26 -10 0 0Z", Color::White);
         d.Pop();
       }
     }},
    {"topspin", [](Drawing& d) { d.Line("M-28 20A30 30 0 1 1 26 18M8 12L27 20L36 0", 11, Color::White); }},
    {"backspin",
     [](Drawing& d) { d.Line("M28 20A30 30 0 1 0 -26 18M-8 12L-27 20L-36 0", 11, Color::White); }},
    {"critical",
     [](Drawing& d) {
       d.Line(Path().Circle({0, 0}, 22), 9, Color::White);
       d.Line("M0 -38V-12M0 38V12M-38 0H-12M38 0H12", 9, Color::White);
     }},
    {"freeze",
     [](Drawing& d) {
       for (int i = 0; i < 3; ++i) {
         d.Push({}, 1, float(i) * 60);
         d.Line("M0 -36V36M-10 -32L0 -20L10 -32M-10 32L0 20L10 32", 7, Color::White);
         d.Pop();
       }
     }},
    {"long_catch",
     [](Drawing& d) { d.Line("M-36 0H36M-20 -17L-37 0L-20 17M20 -17L37 0L20 17", 11, Color::White); }},
    {"quick_catch", [](Drawing& d) { d.Line("M-30 -24L-4 0L-30 24M2 -24L28 0L2 24", 12, Color::White); }},
    {"special",
     [](Drawing& d) {
       d.PaintAndLine(Path().Star({0, 2}, 5, 30, 14), Color::White, 6, Color::White);
     }},

    // The speed meter beside the player. The filling appears from below.
    {"speed_meter",
     [](Drawing& d) { d.Line(SpeedArc(), 26, theme::Shade, 0.8f).Line(SpeedArc(), 14, Color::White, 0.22f); },
     {70, 150}},
    {"speed_meter_filling",
     [](Drawing& d) {
       // Uses the arc, width and size of the light stroke in "speed_meter", so the two coincide
       // when one lies over the other.
       d.Line(SpeedArc(), 14, {{0, Rgb(0xFF8A1F)}, {0.5f, Rgb(0xFFE14A)}, {1, Rgb(0x7FE9FF)}});
     },
     {70, 150}},
    {"bad_connection",
     [](Drawing& d) {
       d.Paint(Path().Box({-48, -48, 96, 96}, 26), theme::Shade, 0.72f);
       d.Line("M-32 -10Q0 -38 32 -10M-19 6Q0 -11 19 6", 9, Rgb(0xFFE14A));
       d.Paint(Path().Circle({0, 23}, 7.5f), Rgb(0xFFE14A));
       d.Line("M-30 32L30 -32", 8, Rgb(0xFF5A3C));
     }},
    {"infinity",
     [](Drawing& d) {
       constexpr const char* loops =
           "M0 0C-12 -24 -42 -22 -42 0C-42 22 -12 24 0 0C12 -24 42 -22 42 0C42 22 12 24 0 0Z";
       // The wide stroke leaves a navy edge of 5.5 units around the white. Unscaled, it would
       // reach 42 + 11.5 = 53.5 units to each side; 0.88 brings that to 47.
       d.Push({}, 0.88f).Line(loops, 23, theme::Navy).Line(loops, 12, Color::White).Pop();  // legible on gold
     }},
    {"disc",
     [](Drawing& d) {
       d.Paint(Path().Circle({0, 0}, 49), Color::White);
     }},
    {"ring",
     [](Drawing& d) {
       d.Line(Path().Circle({0, 0}, 43), 12, Color::White);
     }},
};

}  // namespace

// A view, not a copy: the table has static storage, so the view stays valid for the whole run.
const std::span<const Icon> MatchIcons = kMatchIcons;

}  // namespace ui::art
