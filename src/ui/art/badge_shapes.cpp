/*
 * Draws its pictures from vector paths around the origin, with y growing downwards, and offers
 * them as two tables. Rows of BadgeShapes have painters that take a tone and a kind, while rows of
 * LeagueIcons have painters with everything fixed. PaintEmblem supplies the white emblems for
 * shields and tours, and PaintShieldGround the shield beneath them. What is painted later covers
 * what came before, so the order of the calls matters.
 */
#include "ui/art/icon.h"

// Badges of clubs, leagues and tours: a white emblem on a coloured ground.

namespace ui::art {
namespace {

using core::Color;
using theme::Rgb;

// Must equal the number of cases in PaintEmblem. If it were higher, some kinds would draw no
// emblem; if lower, the last emblems would never appear.
constexpr uint32_t kEmblems = 12;

void PaintEmblem(Drawing& d, uint32_t kind) {
  const Fill white = Color::White;
  // Any kind is valid, as it wraps around: 14 gives case 2.
  switch (kind % kEmblems) {
    case 0: d.Paint(Path().Star({0, 2}, 5, 30, 14), white); break;
    case 1: d.Line(Path().Ellipse({0, -9}, {15, 19}), 7, white).Line("M0 11V31", 8, white); break;
    case 2: d.Paint("M9 -31L-21 5H-3L-9 31L21 -6H4Z", white); break;
    case 3:
      // The one emblem with a colour of its own, under white lines.
      d.Paint(Path().Circle({0, 0}, 26), Rgb(0xE6FB4E))
          .Line("M-20 -12Q0 0 -9 23M20 12Q3 -2 10 -23", 4.5f, white);
      break;
    case 4:
      d.Paint("M-4 -32V12H-28Q-14 0 -4 -32Z", white).Paint("M3 -24Q24 -8 24 12H3Z", white);
      d.Paint("M-32 17H32Q26 32 14 32H-16Q-28 32 -32 17Z", white);
      break;
    case 5: d.Paint("M-26 22L-31 -14L-14 0L0 -24L14 0L31 -14L26 22Z", white); break;
    case 6: d.Paint("M-36 26L-10 -20L2 0L12 -12L36 26Z", white); break;
    case 7: d.Line("M-28 -8Q-14 -22 0 -8Q14 6 28 -8M-28 12Q-14 -2 0 12Q14 26 28 12", 9, white); break;
    case 8:
      d.Paint(Path().Circle({0, 0}, 14), white);
      // Eight rays, 45 degrees apart. Each has its own Push and Pop, so the rotations don't add
      // up.
      for (int i = 0; i < 8; ++i) d.Push({}, 1, float(i) * 45).Line("M0 -23V-30", 7, white).Pop();
      break;
    case 9: d.Paint("M0 -32L24 4H12L28 26H5V34H-5V26H-28L-12 4H-24Z", white); break;
    case 10:  // a paw
      d.Paint("M0 -2C16 -2 26 14 24 24Q20 33 0 27Q-20 33 -24 24C-26 14 -16 -2 0 -2Z", white);
      // Each side adds two toes, mirrored about the middle: at 10 and 27 to the right, and the
      // same to the left.
      for (const float side : {-1.f, 1.f})
        d.Paint(Path().Ellipse({side * 10, -20}, {7.5f, 11}), white)
            .Paint(Path().Ellipse({side * 27, -6}, {7, 10}), white);
      break;
    case 11:  // an anchor
      d.Line(Path().Circle({0, -25}, 6), 6, white)
          .Line("M0 -18V30M-13 -9H13M-28 8Q-26 30 0 30Q26 30 28 8", 8, white)
          .Paint("M-37 12L-28 -4L-17 12ZM37 12L28 -4L17 12Z", white);
      break;
  }
}

void PaintShield(Drawing& d, const Tone& tone, uint32_t kind) {
  PaintShieldGround(d, tone);
  // Emblems reach up to 37 units sideways. Scaled by 0.72 that is about 27, well inside the
  // shield's half width of 36.
  d.Push({0, 0}, 0.72f);
  PaintEmblem(d, kind);
  d.Pop();
}

// Ignores the kind, so each league has emblem 0, the star, and the rows that use this painter
// differ in tone.
void PaintLeague(Drawing& d, const Tone& tone, uint32_t) { PaintShield(d, tone, 0); }

void PaintTour(Drawing& d, const Tone& tone, uint32_t kind) {
  d.PaintAndLine(Path().Circle({0, 0}, 44), tone.Fill(), 7, Color::White);
  d.Push({0, 0}, 0.85f);
  // Shifts the choice by three and leaves out the last two emblems: kind 0 gives emblem 3, kind 7
  // gives emblem 0, and 10 and 11 never occur.
  PaintEmblem(d, (kind + 3) % 10);
  d.Pop();
}

// A shield without an emblem, to carry a number.
void PaintLevel(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine("M0 -44L38 -28V4Q38 30 0 45Q-38 30 -38 4V-28Z", tone.Fill(), 6, Color::White);
}

// A shield between laurels, with room for a face and a ribbon.
void PaintCrest(Drawing& d, const Tone& tone, uint32_t) {
  for (const float side : {-1.f, 1.f})
    for (int i = 0; i < 6; ++i) {
      // Leaves climb from y 30 to y -35 in steps of 13 and bulge outwards at the third: `out` is
      // 39 for the first, 42 for the third and 37.5 for the last. Their tilt falls from 62 to 2
      // degrees, and `side` mirrors both position and tilt.
      const float height = 30 - float(i) * 13, out = 42 - float(std::abs(i - 2)) * 1.5f;
      d.Push({side * out, height}, 1, side * (62 - float(i) * 12));
      d.PaintAndLine(Path().Ellipse({0, 0}, {4.2f, 9}), Tone::Gold.Fill(), 1.4f, Tone::Gold.foot);
      d.Pop();
    }
  const Path shield = "M0 -43L13 -36H35V8Q35 30 0 43Q-35 30 -35 8V-36H-13Z";
  // The navy line is 9 wide and the white one above it 5, so 2 units of navy show around the edge
  // as a soft shadow.
  d.Line(shield, 9, theme::Navy, 0.35f).PaintAndLine(shield, tone.Fill(), 5, Color::White);
  d.Line("M0 -36L11 -30H29V7Q29 25 0 36Q-29 25 -29 7V-30H-11Z", 2, tone.foot, 0.55f);
  d.Paint("M-32 -33H-12L-32 2ZM2 -39L12 -33H22L-26 23Q-32 16 -32 8Z", Color::White, 0.2f);
}

void PaintBurst(Drawing& d, const Tone& tone, uint32_t) {
  d.PaintAndLine(Path().Star({0, 0}, 14, 46, 37), tone.Fill(), 4, Color::White);
}

// A storey of a tower.
void PaintFloor(Drawing& d, const Tone& tone, uint32_t) {
  // The lower edge is an arc with the same radii as the ellipse on top, so floors placed 50 units
  // apart meet without a gap.
  d.PaintAndLine("M-43 -24V26A43 13 0 0 0 43 26V-24Z", {{{0, tone.light}, {1, tone.dark}}, 90}, 4,
                 Color::White);
  // Painted after the body to cover its straight upper edge.
  d.PaintAndLine(Path().Ellipse({0, -24}, {43, 13}), tone.light, 4, Color::White);
  d.Line("M-35 -4V20", 6, Color::White, 0.4f);
}

void PaintCourt(Drawing& d, const Tone& tone, uint32_t) {
  // The far side is narrower than the near one, 28 against 39 units from the middle, which makes
  // the court seem to lie flat.
  d.Paint("M-34 -42H34L48 44H-48Z", Rgb(0x174A3A), 0.9f)
      .PaintAndLine("M-28 -35H28L39 36H-39Z", tone.Fill(), 2.5f, Color::White);
  d.Line("M-20 -35L-28 36M20 -35L28 36M-22 -16H22M-26 18H26M0 -16V18", 2.2f, Color::White);
  // The net's shadow comes first, and the white band lies 3 units above it.
  d.Line("M-36 -1H36", 5, theme::Navy, 0.55f).Line("M-36 -4H36", 2, Color::White);
}

// A pennant on a pole, with room for text.
void PaintPennant(Drawing& d, const Tone& tone, uint32_t) {
  d.Line("M-41 -34V42", 7, Color::White);
  // The right edge runs in from 44 to 36 and out again, which cuts the notch.
  d.PaintAndLine("M-38 -34H44L36 -14L44 8H-38Z", tone.Fill(), 4, Color::White);
}

// Ignores the tone: the greens are fixed, whatever tone is passed.
void PaintBush(Drawing& d, const Tone&, uint32_t) {
  d.Paint(Path().Ellipse({4, 36}, {40, 10}), theme::Shade, 0.3f);
  d.Paint(Path().Circle({0, 0}, 41), {Rgb(0x5CC05A), Rgb(0x1C6E3C)});
  d.Paint(Path().Circle({-12, -14}, 19), Rgb(0x9BE87A), 0.5f);
}

constexpr Shape kBadgeShapes[] = {
    {"badge", PaintShield, Tone::Red},
    {"club", PaintShield, Tone::Red},
    {"shield", PaintShield, Tone::Blue},
    {"league", PaintLeague, Tone::Blue, false},
    {"beginner", PaintLeague, Tone::Bronze, false},
    {"rookie", PaintLeague, Tone::Green, false},
    {"junior", PaintLeague, Tone::Blue, false},
    {"challenger", PaintLeague, Tone::Violet, false},
    {"master", PaintLeague, Tone::Red, false},
    {"slam", PaintLeague, Tone::Gold, false},
    {"tour", PaintTour, Tone::Stamina},
    {"level", PaintLevel, Tone::Gold},
    {"crest", PaintCrest, Tone::Gold},
    {"burst", PaintBurst, Tone::Red},
    {"floor", PaintFloor, Tone::Gold},
    {"court", PaintCourt, Tone::Blue},
    {"pennant", PaintPennant, Tone::Blue},
    {"bush", PaintBush, Tone::Green},
};

// The weekly leagues: a cup, and a star for each step within a league.
template <const Tone& kTone, int kSteps>
void PaintWeeklyLeague(Drawing& d) {
  // Tone and steps are template arguments, so each combination is a plain function that takes only
  // the Drawing, as the rows of Leagues need.
  const Path shield = "M-40 -44H40V8Q40 36 0 48Q-40 36 -40 8Z";
  d.PaintAndLine(shield, kTone.Fill(), 7, Color::White);
  d.Paint("M-36 -40H36V-16Q0 -6 -36 -16Z", Color::White, 0.2f);
  const Fill gold = Tone::Gold.Fill();
  d.Line("M-15 -25H-26Q-26 -7 -11 -6M15 -25H26Q26 -7 11 -6", 5, Tone::Gold.line);
  d.PaintAndLine("M-17 -31H17Q17 -4 5 0V8H13V16H-13V8H-5V0Q-17 -4 -17 -31Z", gold, 4, Tone::Gold.line);
  // Centres the row of stars, 17 units apart: one star sits at 0, two at -8.5 and 8.5, three at
  // -17, 0 and 17. The division is done in float, or two stars would be off centre.
  for (int i = 0; i < kSteps; ++i)
    d.Paint(Path().Star({(float(i) - float(kSteps - 1) / 2) * 17, 28}, 5, 9, 4), Color::White);
}
template <const Tone& kTone, uint32_t kEmblem>
void PaintSingleLeague(Drawing& d) {
  PaintShield(d, kTone, kEmblem);
}

// The first league and the grand slam have no steps, so they get a shield with an emblem instead
// of cup and stars. The two points icons are outlined in their tone's line colour, not in white.
constexpr Icon Leagues[] = {
    {"iconLeagueBeginner", PaintSingleLeague<Tone::Silver, 3>},
    {"iconLeagueRookie1", PaintWeeklyLeague<Tone::Common, 1>},
    {"iconLeagueRookie2", PaintWeeklyLeague<Tone::Common, 2>},
    {"iconLeagueRookie3", PaintWeeklyLeague<Tone::Common, 3>},
    {"iconLeagueJunior1", PaintWeeklyLeague<Tone::Green, 1>},
    {"iconLeagueJunior2", PaintWeeklyLeague<Tone::Green, 2>},
    {"iconLeagueJunior3", PaintWeeklyLeague<Tone::Green, 3>},
    {"iconLeagueChallenger1", PaintWeeklyLeague<Tone::Orange, 1>},
    {"iconLeagueChallenger2", PaintWeeklyLeague<Tone::Orange, 2>},
    {"iconLeagueChallenger3", PaintWeeklyLeague<Tone::Orange, 3>},
    {"iconLeagueMaster1", PaintWeeklyLeague<Tone::Red, 1>},
    {"iconLeagueMaster2", PaintWeeklyLeague<Tone::Red, 2>},
    {"iconLeagueGrandSlam", PaintSingleLeague<Tone::Epic, 5>},
    {"PointsIndividualIcon",
     [](Drawing& d) {
       d.PaintAndLine(Path().Circle({0, 0}, 41), Tone::Common.Fill(), 7, Tone::Common.line);
       d.Paint(Path().Star({0, 1}, 5, 28, 13), Color::White);
     }},
    {"PointsClubIcon",
     [](Drawing& d) {
       d.PaintAndLine("M-37 -40H37V8Q37 34 0 45Q-37 34 -37 8Z", Tone::Red.Fill(), 7, Tone::Red.line);
       d.Paint(Path().Star({0, -2}, 5, 27, 13), Color::White);
     }},
};

}  // namespace

// Stands outside the unnamed namespace, so other sources can put their own emblem on the same
// ground.
void PaintShieldGround(Drawing& d, const Tone& tone) {
  const Path shield = "M-36 -40H36V8Q36 34 0 45Q-36 34 -36 8Z";
  d.Line(shield, 10, theme::Navy, 0.4f).PaintAndLine(shield, tone.Fill(), 7, Color::White);
  // A faint shine over the upper part. It belongs to the ground, so emblems painted afterwards
  // aren't tinted by it.
  d.Paint("M-32 -36H32V-14Q0 -4 -32 -14Z", Color::White, 0.16f);
}

// The spans take their length from the arrays, so a new row needs no change here. The arrays last
// as long as the program.
const std::span<const Shape> BadgeShapes = kBadgeShapes;
const std::span<const Icon> LeagueIcons = Leagues;

}  // namespace ui::art
