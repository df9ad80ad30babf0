/*
 * Paints items in the tone that the caller passes, so one painter serves many colours of an item.
 * GearShapes pairs names with painters and default tones, and several names may share a painter.
 * The painters work from back to front, often with a wide dark line under a narrow one as an
 * outline, and they ignore the number in Shape's signature. Those that tilt or shrink their
 * picture wrap it in Push and Pop, which have to stay paired so that later drawing isn't moved
 * too.
 */
#include "ui/art/icon.h"

// Pictures of the items on cards and in bags.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

// The racket's handle keeps these colours in every tone.
const Color Dark = Rgb(0x26324D), DarkLine = Rgb(0x10182E);

// Paints strings across a round frame. Each string ends at the frame.
void PaintStrings(Drawing& d, core::Vector2 middle, core::Vector2 radii, int count, float width,
                  Color color) {
  Path strings;
  for (int i = 1; i <= count; ++i) {
    // Positions run evenly between -1 and 1 without reaching either, so the root is never of a
    // negative number. With count 7 they go from -0.75 to 0.75 in steps of 0.25. By the circle's
    // equation a string at 0.75 reaches 0.66 of the radius each way.
    const float at = float(i) * 2 / float(count + 1) - 1, reach = std::sqrt(1 - at * at);
    // One position serves two strings: across is the end of an upright one, along that of a level
    // one. Scaling by the radii turns the circle into an ellipse.
    const core::Vector2 across{at * radii.x, reach * radii.y}, along{reach * radii.x, at * radii.y};
    strings.MoveTo(middle + core::Vector2{across.x, -across.y}).LineTo(middle + across);
    strings.MoveTo(middle + core::Vector2{-along.x, along.y}).LineTo(middle + along);
  }
  d.Line(strings, width, color);
}

void PaintRacket(Drawing& d, const Tone& tone, uint32_t) {
  const core::Vector2 head{0, -40}, radii{46, 57};
  d.Push({-2, 3}, 0.53f, 38);
  // Lines of 19 and 27 lie under lines of 10 and 18, which leaves a dark edge of 4.5 on both
  // sides.
  d.Line("M-25 10L0 40L25 10", 19, tone.line).Line("M0 46V92", 27, DarkLine);
  d.Line("M-25 10L0 40L25 10", 10, tone.dark).Line("M0 46V92", 18, Dark);
  d.Line("M-6 56L6 50M-6 70L6 64M-6 84L6 78", 4, Color::White, 0.35f);
  d.Paint(Path().Ellipse(head, radii), Rgb(0xE8F4FF), 0.55f);
  // The strings come before the frame, which covers their ends.
  PaintStrings(d, head, radii, 7, 3.5f, Color::White);
  d.Line(Path().Ellipse(head, radii), 20, tone.line).Line(Path().Ellipse(head, radii), 11, tone.Fill());
  d.Line("M-43 -58Q-36 -84 -16 -93", 5, Color::White, 0.75f);
  d.Pop();
}

void PaintShoe(Drawing& d, const Tone& tone, uint32_t) {
  d.Push({0, 1}, 0.96f, -6);
  d.PaintAndLine("M-44 20V-22Q-44 -28 -38 -26Q-24 -20 -10 -33Q-5 -37 0 -32Q12 -14 30 -10Q46 -6 46 12V20Z",
                 tone.Fill(), 5, tone.line);
  d.Line("M-2 -12L9 -20M7 -4L18 -12", 5, Color::White);
  d.Paint("M-36 8L-16 -8H-4L-22 8Z", Color::White, 0.8f);
  d.PaintAndLine(Path().Box({-46, 14, 93, 15}, 7), {Color::White, Rgb(0xC9D6EE)}, 4, tone.line);
  d.Pop();
}

void PaintGrip(Drawing& d, const Tone& tone, uint32_t) {
  d.Push({}, 1, 28);
  d.PaintAndLine(Path().Box({-16, -42, 32, 84}, 12),
                 {{{0, tone.light}, {0.35f, tone.dark}, {1, tone.foot}}, 90}, 5, tone.line);
  // Gives five stripes, at -26, -11, 4, 19 and 34. The steps are exact in float, so the last one
  // isn't lost to rounding.
  for (float y = -26; y <= 34; y += 15)
    d.Line(Path().MoveTo({-13, y}).LineTo({13, y - 9}), 4, tone.line, 0.7f);
  d.Line("M-8 -30V24", 4, Color::White, 0.45f);
  d.Pop();
}

void PaintWristband(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine("M-40 -18V20Q-38 38 0 38Q38 38 40 20V-18Z",
                 {{{0, tone.light}, {0.5f, tone.dark}, {1, tone.foot}}, 90}, 5, tone.line);
  d.Line("M-34 14Q-24 24 0 24Q24 24 34 14", 9, Color::White, 0.9f);
  // The rim covers the flat top of the band, and the smaller dark ellipse makes it look hollow.
  d.PaintAndLine(Path().Ellipse({0, -18}, {40, 17}), tone.light, 5, tone.line);
  d.PaintAndLine(Path().Ellipse({0, -16}, {29, 10}), tone.foot, 3, tone.line);
}

void PaintBottle(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine(Path().Box({-11, -46, 22, 18}, 5), {Color::White, Rgb(0xB9C9EA)}, 4, tone.line);
  d.PaintAndLine("M-12 -28H12Q24 -24 24 -10V34Q24 44 14 44H-14Q-24 44 -24 34V-10Q-24 -24 -12 -28Z",
                 {{{0, tone.light}, {0.6f, tone.dark}, {1, tone.foot}}, 90}, 5, tone.line);
  d.Paint("M-22 -2H22V22H-22Z", Color::White, 0.92f).Paint(Path().Star({0, 11}, 5, 9, 4), tone.dark);
  d.Line("M-15 -14V-9M-15 29V34", 5, Color::White, 0.7f);
}

void PaintDumbbell(Drawing& d, const Tone& tone, uint32_t) {
  d.Push({}, 1, -18);
  d.Line("M-34 0H34", 15, tone.line).Line("M-34 0H34", 8, Rgb(0xB9C9EA));
  for (const float side : {-1.f, 1.f}) {
    // Subtracting half the width centres a plate at side * 39, so the two sides mirror each other:
    // x -45 to -33 and 33 to 45.
    d.PaintAndLine(Path().Box({side * 39 - 6, -15, 12, 30}, 4), tone.dark, 4, tone.line);
    d.PaintAndLine(Path().Box({side * 26 - 8, -27, 16, 54}, 6), tone.Fill(), 4, tone.line);
  }
  d.Pop();
}

void PaintShirt(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine("M-44 -22L-18 -38Q0 -24 18 -38L44 -22L34 2L23 -3V40H-23V-3L-34 2Z", tone.Fill(), 5,
                 tone.line);
  d.Paint("M-21 7H21V20H-21Z", Color::White, 0.85f).Line("M-17 -35Q0 -21 17 -35", 5, Color::White, 0.85f);
}

void PaintCap(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine("M-38 14Q-40 -32 0 -32Q34 -32 34 10Z", tone.Fill(), 5, tone.line);
  d.PaintAndLine("M-8 12Q30 -4 47 16Q48 22 40 22Q10 16 -38 18V12Z", tone.dark, 5, tone.line);
  d.Line("M-26 -2Q-24 -18 -10 -23", 5, Color::White, 0.6f);
}

// A racket's strings, seen through a ring of its frame.
void PaintStringBed(Drawing& d, const Tone& tone, uint32_t) {
  // The white disc shows as a ring 6 wide around the coloured one, and the strings get the radius
  // 42 to end at that ring.
  d.Paint(Path().Circle({0, 0}, 48), Color::White);
  d.Paint(Path().Circle({0, 0}, 42), {tone.dark, core::Lerp(tone.dark, theme::Shade, 0.45f)});
  PaintStrings(d, {}, {42, 42}, 6, 4.5f, core::Lerp(tone.light, Color::White, 0.6f));
}

void PaintNet(Drawing& d, const Tone& tone, uint32_t) {
  const Path net = "M-30 -44V44M-10 -44V44M10 -44V44M30 -44V44M-44 -30H44M-44 -10H44M-44 10H44M-44 30H44";
  // Painting the whole net dark first lets the light lines join at the crossings without dark
  // edges between them.
  d.Line(net, 9, tone.line).Line(net, 4.5f, tone.light);
}

void PaintCard(Drawing& d, const Tone& tone, uint32_t) {
  d.Push({-7, -2}, 1, -10).PaintAndLine(Path().Box({-25, -37, 50, 70}, 9), tone.dark, 5, Color::White).Pop();
  // The front card stays pushed until its star is painted, so that the star tilts with it.
  d.Push({7, 3}, 1, 7).PaintAndLine(Path().Box({-25, -37, 50, 72}, 9), tone.Fill(), 5, Color::White);
  d.Paint(Path().Star({0, 0}, 5, 18, 8.5f), Color::White).Pop();
}

void PaintMystery(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine(Path().Box({-31, -42, 62, 84}, 11), tone.Fill(), 6, Color::White);
  d.Line("M-12 -12Q-11 -25 1 -25Q14 -24 13 -12Q12 -5 4 0Q0 3 0 8", 9, Color::White);
  d.Paint(Path().Circle({0, 22}, 6), Color::White);
}

void PaintShard(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine("M-6 -45L28 -16L18 30L-12 45L-31 8Z", tone.Fill(), 5, tone.line);
  d.Paint("M-6 -43L4 -2L-29 8Z", Color::White, 0.5f).Paint("M4 -2L26 -15L17 29Z", Color::White, 0.2f);
  d.Line("M4 -2L-11 42", 3, tone.line, 0.4f);
}

void PaintToken(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine(Path().Circle({0, 0}, 44), tone.Fill(), 6, tone.line);
  d.Line(Path().Circle({0, 0}, 33), 4, Color::White, 0.65f);
  d.PaintAndLine("M7 -24L-17 4H-2L-7 24L17 -5H3Z", Color::White, 3, Color::White);
}

// For icons such as "piggy_bank" and "gold_piggy_bank".
void PaintPiggyBank(Drawing& d, const Tone& tone, uint32_t) {
  // The legs are left open at the top, where the body covers them, so no line crosses there.
  d.PaintAndLine("M-26 18V38H-12V26M12 26V38H26V16", tone.dark, 5, tone.line);
  d.PaintAndLine("M4 -24L20 -42L26 -16Z", tone.dark, 5, tone.line);
  d.PaintAndLine(Path().Ellipse({-3, 4}, {40, 30}), tone.Fill(), 5, tone.line);
  d.PaintAndLine(Path().Ellipse({37, 5}, {9, 12}), tone.light, 4, tone.line);
  d.Paint(Path().Circle({34, 4}, 1.8f), tone.line).Paint(Path().Circle({40, 4}, 1.8f), tone.line);
  d.Paint(Path().Circle({18, -6}, 4.5f), theme::Navy);
  d.Line("M-33 -6A36 25 0 0 1 -26 -15", 4, Color::White, 0.6f);
  d.Paint(Path().Box({-22, -21, 24, 6}, 3), tone.line);
  // The arc's ends are 22 apart, twice its radius, so the coin is a half disc standing on the
  // slot.
  d.PaintAndLine("M-21 -21A11 11 0 1 1 1 -21Z", {Rgb(0xFFE98E), Rgb(0xF5A800)}, 3, Rgb(0x9A5B00));
}

void PaintTicket(Drawing& d, const Tone& tone, core::Vector2 at, float scale, float degrees) {
  d.Push(at, scale, degrees);
  // The arcs of radius 10 cut half-round notches into both ends.
  d.PaintAndLine("M-44 -24H44V-10A10 10 0 0 0 44 10V24H-44V10A10 10 0 0 0 -44 -10Z", tone.Fill(), 5,
                 tone.foot);
  d.Line("M-24 -18V-14M-24 -6V-2M-24 6V10M-24 17V18", 3.5f, tone.foot, 0.6f);
  d.Paint(Path().Star({8, 1}, 5, 17, 8), tone.line);
  d.Pop();
}
void PaintOneTicket(Drawing& d, const Tone& tone, uint32_t) { PaintTicket(d, tone, {}, 0.95f, -12); }
void PaintTwoTickets(Drawing& d, const Tone& tone, uint32_t) {
  PaintTicket(d, tone, {-4, -9}, 0.84f, -20);
  PaintTicket(d, tone, {4, 10}, 0.84f, -4);
}
void PaintTicketPile(Drawing& d, const Tone& tone, uint32_t) {
  PaintTicket(d, tone, {-6, -18}, 0.8f, -32);
  PaintTicket(d, tone, {0, 2}, 0.8f, -12);
  PaintTicket(d, tone, {6, 20}, 0.8f, 6);
}

constexpr Tone kPink{Rgb(0xFFB6CB), Rgb(0xE8608C), Rgb(0xB83A66), Rgb(0xA82A58)};

// Names have to be unique, since a search takes the first match. Shapes that end in false keep
// their tone under longer names without a colour; the others get one picked by number. An entry
// such as tickets is found before the rule that strips a plural s, so it can have its own picture.
constexpr Shape kGearShapes[] = {
    {"racket", PaintRacket, Tone::Red},
    {"shoe", PaintShoe, Tone::Serve},
    {"shoes", PaintShoe, Tone::Serve},
    {"grip", PaintGrip, Tone::Grey},
    {"wristband", PaintWristband, Tone::Forehand},
    {"trainer", PaintBottle, Tone::Stamina},
    {"bottle", PaintBottle, Tone::Stamina},
    {"workout", PaintDumbbell, Tone::Grey},
    {"shirt", PaintShirt, Tone::Serve},
    {"outfit", PaintShirt, Tone::Serve},
    {"cap", PaintCap, Tone::Blue},
    {"string", PaintStringBed, Tone::Blue},
    {"strings", PaintNet, Tone::Gold},
    {"card", PaintCard, Tone::Epic},
    {"wildcard", PaintCard, Tone::Epic},
    {"mystery", PaintMystery, Tone::Epic},
    {"shard", PaintShard, Tone::Epic},
    {"token", PaintToken, Tone::Violet},
    {"locked_string", PaintStringBed, Tone::Grey},
    {"bank", PaintPiggyBank, kPink, false},
    {"ticket", PaintOneTicket, Tone::Gold, false},
    {"tickets", PaintTwoTickets, Tone::Gold, false},
    {"ticket_pile", PaintTicketPile, Tone::Gold, false},
};

}  // namespace

const std::span<const Shape> GearShapes = kGearShapes;

}  // namespace ui::art
