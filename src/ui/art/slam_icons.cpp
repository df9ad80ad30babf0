/*
 * Draws the courts, flags, bush and club house of a park. One function draws a court and one a
 * flag; the small functions after them pass in the colours, so a shape changes in one place. The
 * table gives each drawing a name and, where needed, its size. Coordinates run from the middle, y
 * downwards, and later shapes cover earlier ones.
 */
#include "ui/art/icon.h"

// The park in which clubs play their slam.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

// Paints a court as seen from above its near end.
void PaintSlamCourt(Drawing& d, const Fill& ground, const Fill& court) {
  const Color white = Color::White;
  d.Paint("M-174 -156H174L212 184H-212Z", Rgb(0x06183F), 0.22f);
  d.Paint("M-174 -170H174L212 170H-212Z", ground);
  d.PaintAndLine("M-150 -152H150L178 148H-178Z", court, 7, white);
  // The sides slant, so the cross lines get longer towards the viewer. They end on the inner side
  // lines: at y 70 these are 114 + 21 * 222 / 300, or about 130, from the middle.
  d.Line("M-118 -92H118M-130 70H130M-114 -152L-135 148M114 -152L135 148M0 -92V70", 5, white);
  d.Paint("M-175 -48H175V-14H-175Z", theme::Navy, 0.55f).Line("M-175 -48H175", 7, white);
}
void PaintHardCourt(Drawing& d) {
  PaintSlamCourt(d, {Rgb(0x2B6A3F), Rgb(0x1D5231)}, {Rgb(0x4CB4FF), Rgb(0x1767D8)});
}
void PaintGrassCourt(Drawing& d) {
  PaintSlamCourt(d, {Rgb(0x3F9B3A), Rgb(0x2C7A2E)}, {Rgb(0x6BD257), Rgb(0x36A23A)});
}
void PaintClayCourt(Drawing& d) {
  PaintSlamCourt(d, {Rgb(0x2B6A3F), Rgb(0x1D5231)}, {Rgb(0xFF9B5B), Rgb(0xD9622A)});
}
void PaintFootballCourt(Drawing& d) {
  PaintSlamCourt(d, {Rgb(0x2A3C66), Rgb(0x16244A)}, {Rgb(0x8FD44A), Rgb(0x3E8F2C)});
}

void PaintSlamFlag(Drawing& d, const Fill& cloth) {
  d.Line("M-134 -95V95", 12, Color::White).Line("M-134 -87V93", 4, Rgb(0xC9D6F2));
  // The shadow is the cloth's path moved by (6, 10); keep both in step.
  d.Paint("M-122 -85H140L112 -19L140 47H-122Z", Rgb(0x06183F), 0.25f);
  d.PaintAndLine("M-128 -95H134L106 -29L134 37H-128Z", cloth, 5, Color::White);
}
void PaintOpenFlag(Drawing& d) { PaintSlamFlag(d, {Rgb(0x2F9BFF), Rgb(0x164FB8)}); }
void PaintAgainFlag(Drawing& d) { PaintSlamFlag(d, Tone::Orange.Fill()); }
void PaintDoneFlag(Drawing& d) { PaintSlamFlag(d, Tone::Grey.Fill()); }

void PaintParkBush(Drawing& d) {
  d.Paint(Path().Ellipse({7, 40}, {43, 13}), Rgb(0x06183F), 0.22f);
  d.Paint(Path().Circle({0, -6}, 42), {Rgb(0x5CC244), Rgb(0x1F7F3A)});
  d.Paint(Path().Circle({-12, -18}, 19), Rgb(0x8BE05C), 0.5f);
}

void PaintClubHouse(Drawing& d) {
  d.Paint("M-170 -23H170V97H-170Z", {Rgb(0xFFF6E0), Rgb(0xE5CFA6)});
  d.Paint("M-192 -13L0 -97L192 -13Z", {Rgb(0xFF6B5B), Rgb(0xC9303E)});
  // Gives left edges from -140 to 100 in steps of 60. Each opening ends at y 97, level with the
  // wall's foot.
  for (int i = -2; i <= 2; ++i)
    d.Paint(Path().Box({float(i) * 60 - 20, 13, 38, 84}, 8), Rgb(0x2F7BFF), 0.65f);
}

// Sizes have to hold the shadows too: a court reaches 212 to either side, which 440 covers with 8
// to spare.
constexpr core::Vector2 kSlamCourt{440, 380}, kSlamFlag{290, 210};
constexpr Icon kSlamIcons[] = {
    {"slam_court_hard", PaintHardCourt, kSlamCourt}, {"slam_court_grass", PaintGrassCourt, kSlamCourt},
    {"slam_court_clay", PaintClayCourt, kSlamCourt}, {"slam_court_football", PaintFootballCourt, kSlamCourt},
    {"slam_flag_open", PaintOpenFlag, kSlamFlag},    {"slam_flag_again", PaintAgainFlag, kSlamFlag},
    {"slam_flag_done", PaintDoneFlag, kSlamFlag},    {"park_bush", PaintParkBush},
    {"club_house", PaintClubHouse, {390, 200}},
};

}  // namespace

const std::span<const Icon> SlamIcons = kSlamIcons;

}  // namespace ui::art
