/*
 * Holds the drawings of plain signs in two tables. The first describes a sign by a path, a stroke
 * width and a flag for filled shapes; the second pairs a name with a function that draws on the
 * Drawing it gets. Coordinates start from the sign's middle and y grows downwards. Later calls in
 * a function cover earlier ones, so their order matters. Push and Pop bracket a shift, scale or
 * turn and must stay paired.
 */
#include "ui/art/icon.h"

// White signs for buttons, tabs and strips, tinted where they should stand out less. Larger signs are shaded.

namespace ui::art {
namespace {

using core::Color;
using core::Vector2;
using theme::Rgb;

// The head ends at y 2 and the shoulders begin at y 8, so a gap of 6 parts the two white shapes.
// Two signs share this drawing, so a change here shows in both.
void PaintPerson(Drawing& d) {
  d.Paint(Path().Circle({0, -16}, 18), Color::White);
  d.Paint("M-34 36Q-34 8 0 8Q34 8 34 36Q34 40 28 40H-28Q-34 40 -34 36Z", Color::White);
}

// Shades a sign from white to pale blue. This isn't constexpr, yet the constexpr table below can
// use it, since its lambdas read it when they run and not when the table is built.
const Fill kSignFill{Color::White, Rgb(0x9DB0D6)};
constexpr Color kSignLine = Rgb(0x1D3060);

void PaintLock(Drawing& d, const Fill& fill) {
  // The legs end at y -2, inside the body that starts at y -6, so no gap shows between them.
  d.Line("M-16 -2V-16A16 16 0 0 1 16 -16V-2", 9, fill);
  d.Paint(Path().Box({-28, -6, 56, 42}, 9), fill);
}

// Signs of one stroke, or of one filled shape.
constexpr Sign Plain[] = {
    {"back", "M13 -27L-15 0L13 27", 16},
    {"next", "M-13 -27L15 0L-13 27", 16},
    {"up", "M-27 13L0 -15L27 13", 16},
    {"down", "M-27 -13L0 15L27 -13", 16},
    {"cross", "M-24 -24L24 24M24 -24L-24 24", 17},
    {"check", "M-28 2L-8 22L28 -20", 15},
    {"plus", "M0 -28V28M-28 0H28", 15},
    {"minus", "M-28 0H28", 15},
    {"menu", "M-28 -22H28M-28 0H28M-28 22H28", 12},
    {"refresh", "M-27 -12A30 30 0 0 1 26 -15M28 -32V-13H9M27 12A30 30 0 0 1 -26 15M-28 32V13H-9", 10},
    {"swap", "M-32 -15H32L18 -29M32 -15L18 -1M32 17H-32L-18 3M-32 17L-18 31", 9},
    {"play", "M-20 -30Q-20 -36 -14 -33L30 -5Q35 0 30 5L-14 33Q-20 36 -20 30Z", 5, true},
    {"pause", "M-14 -26V26M14 -26V26", 16},
    {"chart", "M-24 28V8M0 28V-28M24 28V-8", 15},
    {"podium", "M-36 32V0H-13V-28H13V10H36V32Z", 5, true},
    {"edit", "M-30 30L-26 10L12 -28Q18 -34 24 -28L29 -23Q34 -17 28 -11L-10 26Z", 5, true},
    {"send", "M-34 -30L38 0L-34 30L-26 0Z", 5, true},
    {"share", "M0 14V-32M-17 -17L0 -34L17 -17M-28 4V32H28V4", 11},
    {"delete", "M-30 -22H30M-10 -34H10M-22 -20L-18 32H18L22 -20M-6 -6V18M6 -6V18", 8},
    {"heart", "M0 34C-56 -2 -32 -36 -12 -32Q-3 -30 0 -21Q3 -30 12 -32C32 -36 56 -2 0 34Z", 5, true},
    {"boat", "M-38 14H38L26 34H-26ZM-2 -38V6M4 -36L30 6H4Z", 5, true},
    {"bullseye", "M0 -36A36 36 0 1 1 -0.1 -36ZM0 -19A19 19 0 1 1 -0.1 -19ZM0 -2A2 2 0 1 1 -0.1 -2Z", 9},
    {"city", "M-38 34V-4H-18V34M-12 34V-24L0 -38L12 -24V34M18 34V-12H38V34", 6, true},
    {"towers", "M-30 34V-30L-8 -38V34M8 34V-10L30 -18V34", 6, true},
    {"moon", "M8 -36A36 36 0 1 0 36 8A28 28 0 0 1 8 -36Z", 5, true},
    {"tree", "M0 -38L24 -8H14L34 20H-34L-14 -8H-24ZM0 20V38", 6, true},
    {"link", "M-6 8L8 -6M-2 -16L8 -26A13 13 0 0 1 27 -8L17 2M2 16L-8 26A13 13 0 0 1 -27 8L-17 -2", 9},
};

constexpr Icon kSignIcons[] = {
    {"question",
     [](Drawing& d) {
       d.Line("M-17 -17Q-16 -34 1 -34Q19 -33 18 -17Q17 -7 6 -1Q0 3 0 11", 13, Color::White);
       d.Paint(Path().Circle({0, 31}, 8), Color::White);
     }},
    {"info",
     [](Drawing& d) {
       d.Paint(Path().Circle({0, -27}, 9), Color::White);
       d.Line("M-8 -5H1V30M-11 30H13", 12, Color::White);
     }},
    {"alert",
     [](Drawing& d) {
       d.Line("M0 -32V8", 14, Color::White);
       d.Paint(Path().Circle({0, 30}, 9), Color::White);
     }},
    {"lock", [](Drawing& d) { PaintLock(d, Color::White); }},
    {"gold_lock",
     [](Drawing& d) {
       PaintLock(d, {Rgb(0xFFF08A), Rgb(0xF0A800)});
       d.Paint(Path().Circle({0, 11}, 6), Rgb(0x8A4B00)).Line("M0 12V22", 5, Rgb(0x8A4B00));
     }},
    {"person", PaintPerson},
    {"invite",
     [](Drawing& d) {
       // Moves the person left and shrinks it, which leaves the upper right free. Pop comes before
       // the plus, whose coordinates are therefore unscaled.
       d.Push({-13, 0}, 0.9f);
       PaintPerson(d);
       d.Pop().Line("M30 -32V-4M16 -18H44", 11, Color::White);
     }},
    {"gamepad",
     [](Drawing& d) {
       // The cross and the buttons are painted over the white, not cut out of it, so they keep
       // this blue on any ground. Mail, camera and settings do the same.
       constexpr Color hole = Rgb(0x1779E8);
       d.Paint(
           "M-24 -24H24Q38 -24 41 -10L47 18Q49 33 37 33Q30 33 24 25L17 16H-17L-24 25Q-30 33 -37 33Q-49 33 "
           "-47 "
           "18L-41 -10Q-38 -24 -24 -24Z",
           Color::White);
       d.Line("M-28 -4H-12M-20 -12V4", 7, hole);
       for (const Vector2 at : {Vector2{14, 2}, Vector2{26, -10}}) d.Paint(Path().Circle(at, 5.5f), hole);
     }},
    {"people",
     [](Drawing& d) {
       const auto person = [&d](Vector2 at, float scale) {
         d.Push(at, scale).PaintAndLine("M-36 40Q-36 6 0 6Q36 6 36 40Z", kSignFill, 6, kSignLine);
         // The head follows the body so that its outline stays whole where the two meet: the
         // body's top is at y 6 and the head's outline reaches y 8.
         d.PaintAndLine(Path().Circle({0, -14}, 19), kSignFill, 6, kSignLine).Pop();
       };
       // The smaller person comes first, as the one in front must cover part of it.
       person({22, -2}, 0.72f);
       person({-12, 2}, 0.95f);
     }},
    {"shop",
     [](Drawing& d) {
       // Draws the handle twice: the white line of 6 on the dark one of 15 leaves a dark edge of
       // 4.5 on either side. The bag then hides the handle's ends.
       d.Line("M-15 -14Q-15 -36 0 -36Q15 -36 15 -14", 15, kSignLine)
           .Line("M-15 -14Q-15 -36 0 -36Q15 -36 15 -14", 6, Color::White);
       d.PaintAndLine("M-33 -16H33L39 30Q39 37 32 37H-32Q-39 37 -39 30Z", kSignFill, 6, kSignLine);
       d.Paint("M-36 8H36L37 16H-37Z", kSignLine, 0.25f)
           .Paint(Path().Box({-9, 2, 18, 16}, 5), kSignLine, 0.8f);
     }},
    {"home",
     [](Drawing& d) {
       d.PaintAndLine("M-27 -4H27V36H-27Z", kSignFill, 6, kSignLine)
           .Paint(Path().Box({-9, 10, 18, 25}, 4), kSignLine, 0.8f);
       // The roof comes last, as its lower edge at y 0 has to cover the top of the walls at y -4.
       d.PaintAndLine("M0 -40L42 0H-42Z", {Color::White, Rgb(0xC6D3EC)}, 6, kSignLine);
     }},
    {"cards",
     [](Drawing& d) {
       d.Push({-13, -3}, 1, -10)
           .PaintAndLine(Path().Box({-21, -33, 42, 62}, 8), Rgb(0x9DB0D6), 6, kSignLine)
           .Pop();
       d.Push({11, 3}, 1, 7).PaintAndLine(Path().Box({-22, -34, 44, 66}, 8), kSignFill, 6, kSignLine);
       d.Paint(Path().Star({0, -1}, 5, 15, 7), kSignLine, 0.8f).Pop();
     }},
    {"events",
     [](Drawing& d) {
       d.PaintAndLine(Path().Box({-36, -30, 72, 67}, 11), kSignFill, 6, kSignLine);
       d.Paint("M-33 -11V-18Q-33 -27 -24 -27H24Q33 -27 33 -18V-11Z", kSignLine, 0.7f);
       d.Line("M-17 -39V-26M17 -39V-26", 13, kSignLine).Line("M-17 -38V-27M17 -38V-27", 6, Color::White);
       d.Paint(Path().Star({0, 13}, 5, 17, 8), kSignLine, 0.8f);
     }},
    {"mail",
     [](Drawing& d) {
       d.Paint(Path().Box({-40, -28, 80, 58}, 9), Color::White);
       d.Line("M-36 -22L0 8L36 -22", 7, Rgb(0x1779E8));
     }},
    {"clock",
     [](Drawing& d) {
       d.Line(Path().Circle({0, 0}, 34), 9, Color::White).Line("M0 -18V0H15", 8, Color::White);
     }},
    {"clock_face",
     [](Drawing& d) {
       d.Line(Path().Circle({0, 0}, 34), 9, Color::White).Line("M0 0L12 7", 8, Color::White);
     }},
    {"clock_hand", [](Drawing& d) { d.Line("M0 0V-20", 8, Color::White); }},
    {"history",
     [](Drawing& d) {
       d.PaintAndLine(Path().Circle({0, 0}, 38), {Color::White, Rgb(0xDCE7FA)}, 9, Rgb(0x1779E8));
       d.Line("M0 -20V0L14 9", 8, theme::Navy);
     }},
    {"search",
     [](Drawing& d) {
       d.Line(Path().Circle({-7, -7}, 22), 11, Color::White).Line("M12 12L30 30", 14, Color::White);
     }},
    {"settings",
     [](Drawing& d) {
       // Each line runs through the centre and makes two teeth, so turns of 0, 45, 90 and 135
       // degrees give all eight. The disc of radius 27 then leaves only their ends visible.
       for (int i = 0; i < 4; ++i) d.Push({}, 1, float(i) * 45).Line("M0 -32V32", 15, Color::White).Pop();
       d.Paint(Path().Circle({0, 0}, 27), Color::White).Paint(Path().Circle({0, 0}, 12), Rgb(0x1779E8));
     }},
    {"copy",
     [](Drawing& d) {
       d.Line(Path().Box({-30, -32, 40, 46}, 8), 8, Color::White)
           .Paint(Path().Box({-10, -12, 42, 48}, 8), Color::White);
     }},
    {"language",
     [](Drawing& d) {
       d.Line(Path().Circle({0, 0}, 34), 8, Color::White)
           .Line(Path().Ellipse({0, 0}, {15, 34}), 6, Color::White);
       d.Line("M-32 0H32", 6, Color::White);
     }},
    {"sound",
     [](Drawing& d) {
       d.PaintAndLine("M-34 -11H-20L0 -28V28L-20 11H-34Z", Color::White, 5, Color::White);
       d.Line("M14 -13Q22 0 14 13M25 -25Q40 0 25 25", 8, Color::White);
     }},
    {"music",
     [](Drawing& d) {
       d.Line("M-14 24V-26L26 -34V14", 8, Color::White).Line("M-14 -16L26 -24", 8, Color::White);
       // Each head's right edge meets that of its stem: -23 + 13 = -10 on the left, where the stem
       // of width 8 around x -14 ends too, and 17 + 13 = 30 on the right.
       d.Paint(Path().Ellipse({-23, 25}, {13, 10}), Color::White)
           .Paint(Path().Ellipse({17, 16}, {13, 10}), Color::White);
     }},
    {"vibration",
     [](Drawing& d) {
       d.Paint(Path().Box({-16, -32, 32, 64}, 8), Color::White);
       d.Line("M-28 -16V16M-40 -8V8M28 -16V16M40 -8V8", 7, Color::White);
     }},
    {"smiley",
     [](Drawing& d) {
       d.Paint(Path().Circle({0, 0}, 38), Color::White);
       d.Paint(Path().Circle({-13, -10}, 6), Rgb(0xE8890F)).Paint(Path().Circle({13, -10}, 6), Rgb(0xE8890F));
       d.Line("M-18 9Q0 28 18 9", 7, Rgb(0xE8890F));
     }},
    {"camera",
     [](Drawing& d) {
       d.Paint(
           "M-40 -16Q-40 -24 -32 -24H-18L-10 -34H10L18 -24H32Q40 -24 40 -16V24Q40 32 32 32H-32Q-40 32 -40 "
           "24Z",
           Color::White);
       d.Line(Path().Circle({0, 4}, 15), 7, Rgb(0x1779E8));
     }},

    // Points upwards.
    {"hand",
     [](Drawing& d) {
       // One path serves the shadow, the hand and its outline, so they can't drift apart. The
       // fingertip is at about (-12, -47), not in the middle, which matters to whoever aims the
       // hand at something.
       const Path shape =
           "M-21 -38A9 9 0 0 1 -3 -38V-11Q3 -17 10 -11Q17 -15 23 -8Q33 -10 34 1V17Q34 44 8 44H3Q-11 44 -19 "
           "33L-36 "
           "9Q-41 1 -34 -4Q-27 -8 -21 1Z";
       d.Push({3, 4}).Paint(shape, theme::Shade, 0.35f).Line(shape, 9, theme::Shade, 0.35f).Pop();
       d.PaintAndLine(shape, {Color::White, Rgb(0xCFDFF8)}, 7, theme::Navy);
       d.Line("M-3 -11V4M10 -11V4M23 -8V5", 5, theme::Navy);
       d.Line("M-2 32H24", 6, Rgb(0x4CC2FF));
     }},

    // Small coloured marks.
    {"done",
     [](Drawing& d) {
       d.PaintAndLine(Path().Circle({0, 0}, 43), {Rgb(0x7BE03A), Rgb(0x2FA512)}, 7, Color::White);
       d.Line("M-20 1L-6 16L20 -14", 12, Color::White);
     }},
    {"locked",
     [](Drawing& d) {
       // The Push at the end of this line stays open through PaintLock, which thus draws the lock
       // at 0.66 of its size, and is closed by the Pop after it.
       d.Paint(Path().Circle({0, 0}, 47), theme::Night, 0.82f).Push({0, -3}, 0.66f);
       PaintLock(d, Color::White);
       d.Pop();
     }},
    {"more",
     [](Drawing& d) {
       d.PaintAndLine("M0 -40L38 0H18V38H-18V0H-38Z", {Rgb(0x9BEF2F), Rgb(0x2FA512)}, 7, Rgb(0x1A6A0A));
     }},
    {"less",
     [](Drawing& d) {
       // This is the arrow of "more" with every y negated; a change to one shape belongs in the
       // other too.
       d.PaintAndLine("M0 40L38 0H18V-38H-18V0H-38Z", {Rgb(0xFF8A7B), Rgb(0xD9303E)}, 7, Rgb(0x8E1424));
     }},
    {"upgrade",
     [](Drawing& d) {
       d.PaintAndLine("M0 -44L34 -6H15V26H-15V-6H-34Z", {Rgb(0xB6FF5A), Rgb(0x3DB818)}, 6, Color::White);
       d.Paint(Path().Box({-28, 35, 56, 11}, 5), Color::White);
     }},
};

}  // namespace

// The spans own nothing: they view the arrays above, which last as long as the program. A const at
// namespace scope is private to its file unless it was declared extern before.
const std::span<const Sign> Signs = Plain;
const std::span<const Icon> SignIcons = kSignIcons;

}  // namespace ui::art
