#pragma once

#include "engine/ui/drawing.h"
#include "ui/theme/colors.h"

namespace ui::art {

using theme::Tone;

// A sprite that is painted by code, usually in a square of 100 around (0, 0) with y down. Tables list icons
// by name.
struct Icon {
  const char* name;
  void (*paint)(Drawing&);
  core::Vector2 size{100, 100};
  float largest = 1000;  // in pixels; soft pictures look the same if a small one is stretched
};
extern const std::span<const Icon> MatchIcons, PrizeIcons, LeagueIcons, SignIcons, EmojiIcons, EffectIcons,
    EventIcons, FlagIcons, SlamIcons;

// A white icon made of a single path, stroked or filled.
struct Sign {
  const char* name;
  const char* path;
  float width;
  bool filled = false;
};
extern const std::span<const Sign> Signs;

// A faint white pattern that lies over a colour: one sign, repeated and rotated.
struct Pattern {
  const char* name;
  const char* path;
  float degrees = 0;
  void Paint(Drawing& d) const;
};
extern const std::span<const Pattern> Patterns;

// Things that come in many colours and kinds: rackets, bags, portraits, badges.
struct Shape {
  const char* name;
  void (*paint)(Drawing&, const Tone&, uint32_t kind);
  Tone tone;  // the default; names may ask for another: "gold_bag"
  // True if names without a colour get one that depends on the rest of the name. False if the colour has a
  // meaning.
  bool varies = true;
};
extern const std::span<const Shape> GearShapes, BadgeShapes, PortraitShapes;

void PaintShieldGround(Drawing& d, const Tone& tone);  // paints the shield behind a club's emblem

}  // namespace ui::art
