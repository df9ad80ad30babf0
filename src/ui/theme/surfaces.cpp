/*
 * Defines the looks of panels, rows, buttons and match displays in one place. Fixed looks are
 * constants; those that depend on a tone, a side of the match or a level are functions that return
 * a new Surface. Both start from a fill and chain borders, shadows and other effects onto it.
 */
#include "ui/theme/surfaces.h"

namespace ui::theme {

using core::Color;

const Surface Screen{{Rgb(0x2F8BFF), Rgb(0x0B2C77)}};
const Surface SeasonScreen{{Rgb(0x8A4DFF), Rgb(0x2A0E7A)}};
const Surface TabBar = Surface({Rgb(0x1747A0), Rgb(0x08215E)});
const Surface TabBarChosen = Surface(Tone::Blue.Fill()).Round(28, 0).Gloss(0.25f);
// Partly transparent, so the screen behind a popup stays visible but dark.
const Surface Backdrop{Shade.WithAlpha(0.72f)};

const Surface Panel = Surface({Rgb(0xF7FAFF), Rgb(0xCFDFF8)}, 52).Border(8).Shadow(40, 24);
const Surface PanelHeader = Surface({Rgb(0x2F7BFF), Rgb(0x164FB8)}).Round(44, 0).Gloss(0.14f);
const Surface DarkPanel = Surface(Night.WithAlpha(0.72f), 32).Border(3, Color::White.WithAlpha(0.16f));
const Surface Row = Surface({Color::White, Rgb(0xDCE7FA)}, 24).Shadow(8, 5);
// Same radius and shadow as Row, so the player's row fits among the others in a list.
const Surface OwnRow = Surface({Rgb(0xFFE07A), Rgb(0xF5AE1A)}, 24).Border(5, Rgb(0xFFF6CF)).Shadow(8, 5);
const Surface DarkRow = Surface(Night.WithAlpha(0.62f), 24).Border(3, Color::White.WithAlpha(0.14f));
const Surface Chip{Night.WithAlpha(0.78f), 100};
const Surface NameStrip{Night.WithAlpha(0.72f)};
const Surface LevelPlate = Surface(Navy, 20).Border(5);
const Surface Badge = Surface(Tone::Red.Fill(), 100).Border(5).Shadow(8, 4);
const Surface Tooltip = Surface(Color::White, 32).Border(5, Shade).Shadow(16, 8);
const Surface Field = Surface(Night.WithAlpha(0.85f), 28).Border(4, Rgb(0x8FC4FF, 0.6f));
const Surface TabOn = Surface({Color::White, Rgb(0xDCE7FA)}, 28);
const Surface TabOff{Night.WithAlpha(0.72f), 28};
const Surface SwitchOn{{Rgb(0x1FB6FF), Rgb(0x0A9BF0)}, 100};
const Surface SwitchOff{Night.WithAlpha(0.85f), 100};
const Surface Knob = Surface({Color::White, Rgb(0xCFDFF8)}, 100).Shadow(10, 5);

Surface ButtonSurface(const Tone& tone, float radius) {
  return Surface(tone.Fill(), radius).Base(10, tone.foot).Gloss(0.25f);
}
Surface CardSurface(const Tone& tone) { return Surface(tone.Fill(), 32).Border(6).Shadow(14, 10); }
Surface PillSurface(const Tone& tone) { return Surface(tone.Fill(), 100).Border(4).Shadow(8, 4); }

Surface BarTrack() { return Surface(Night.WithAlpha(0.9f), 100); }
Surface BarFilling(const Tone& tone) { return Surface(tone.Fill(), 100).Gloss(0.35f); }

// The last stop is Shade with no opacity, not another colour, so the fade changes the opacity
// alone: 0.88, then 0.62, then 0.
const Surface HudShade{
    Fill{{0, Shade.WithAlpha(0.88f)}, {0.62f, Shade.WithAlpha(0.62f)}, {1, Shade.WithAlpha(0)}}};
const Surface StaminaTrack = Surface(Shade.WithAlpha(0.9f), 17).Border(3, Color::White.WithAlpha(0.35f));
// SkillOn and SkillOff share radius, border width and shadow, so a switch between them changes the
// colours but not the shape.
const Surface SkillOn = Surface(Tone::Orange.Fill(), 15).Border(3).Shadow(7, 0, Shade.WithAlpha(0.8f));
const Surface SkillOff = Surface(Rgb(0x4A5C86), 15).Border(3, Pale).Shadow(7, 0, Shade.WithAlpha(0.8f));
const Surface HudChip{Shade.WithAlpha(0.85f), 12};

// Both plates lean towards the middle of the screen.
Surface HudPlate(bool opponents) {
  const Tone& tone = opponents ? Tone::Opponent : Tone::Player;
  // The angle's sign turns the gradient round, so the two sides mirror each other.
  const Surface plate =
      Surface({tone.dark, tone.light, opponents ? -90.f : 90.f}).Base(8, tone.foot).Gloss(0.16f);
  // The slant swaps its place and its sign with the side, and the other value stays 0.
  return opponents ? Surface(plate).Slant(-25, 0) : Surface(plate).Slant(0, 25);
}
Surface HudScorePlate(bool opponents) {
  // Both values get the same lean here, unlike in HudPlate, where one of them is 0.
  const float lean = opponents ? -25.f : 25.f;
  return Surface(Shade.WithAlpha(0.42f)).Slant(lean, lean);
}
// The limits belong to the lower colour: 0.6 is green, exactly 0.5 is yellow to orange, and
// exactly 0.25 is red. Shares outside 0 to 1 need no special case, as they fall into the green or
// the red range.
Surface StaminaFilling(float share) {
  const Fill fill = share > 0.5f    ? Fill(Rgb(0xB6FF5A), Rgb(0x35B81E))
                    : share > 0.25f ? Fill(Rgb(0xFFE14A), Rgb(0xF58A12))
                                    : Fill(Rgb(0xFF8A7B), Rgb(0xD9303E));
  // Radius 14 is the track's 17 less its border of 3, so the filling's corners follow the inside
  // of the border.
  return Surface(fill, 14).Gloss(0.5f);
}

}  // namespace ui::theme
