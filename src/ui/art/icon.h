#pragma once

#include "engine/ui/drawing.h"
#include "ui/theme/colors.h"

namespace ui::art {

using theme::Tone;

// Sprites are painted by code, around (0, 0) and y down, in a square of 100. Tables list them by name.
struct Icon {
  const char* name;
  void (*paint)(Drawing&);
  core::Vector2 size{100, 100};
};
extern const std::span<const Icon> MatchIcons, PrizeIcons, LeagueIcons, SignIcons, EmojiIcons, EffectIcons,
    EventIcons, FlagIcons, SlamIcons;

// White ones that are a single path, stroked or filled.
struct Sign {
  const char* name;
  const char* path;
  float width;
  bool filled = false;
};
extern const std::span<const Sign> Signs;

// White and turned, to lie thinly over a colour.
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
  Tone tone;           // unless the name says another, "gold_bag"
  bool varies = true;  // with what else the name says; false where the colour has a meaning
};
extern const std::span<const Shape> GearShapes, BadgeShapes, PortraitShapes;

void PaintShieldGround(Drawing& d, const Tone& tone);  // what a club's emblem stands on

}  // namespace ui::art
