/*
 * Finds the function that builds a bag by the name of its picture. Names with a shape of their own
 * stand in a table of function pointers; for the others MakeBag tries the colour in the name, and
 * then falls back to silver. A shape is built anew for each call, not kept.
 */
#include "ui/screens/rewards/bags/bag_shapes.h"

#include "ui/art/icons.h"
#include "ui/theme/colors.h"

namespace ui::bags {

using theme::Tone;

namespace {

struct Kind {
  std::string_view picture;
  BagShape (*make)();
};

// Fixes the arguments at compile time, which gives a function without parameters that fits
// Kind::make. The tone is a reference, so it must be an object with static storage.
template <const Tone& tone, int stars>
BagShape Super() {
  return MakeSuperBag(tone, stars);
}
template <const Tone& tone, bool isSuper>
BagShape Bullseye() {
  return MakeBullseyeBag(tone, isSuper);
}

constexpr Kind kKinds[]{{"silver_bag", MakeSilverBag},
                        {"gold_bag", MakeGoldBag},
                        {"king_bag", MakeKingBag},
                        {"platinum_bag", MakePlatinumBag},
                        {"blue_first_bag", MakeFirstBag},
                        {"red_free_bag", MakeFreeBag},
                        {"bronze_bag", MakeWoodenBag},
                        {"orange_piggy_bag", MakePiggyBag},
                        {"violet_prism_bag", MakePrismBag},
                        {"red_tower_bag", MakeTowerBag},
                        {"common_bag", Super<Tone::Common, 1>},
                        {"rare_bag", Super<Tone::Rare, 2>},
                        {"epic_bag", Super<Tone::Epic, 3>},
                        {"unique_bag", Super<Tone::Unique, 4>},
                        {"green_bullseye_bag", Bullseye<Tone::Green, false>},
                        {"blue_bullseye_bag", Bullseye<Tone::Common, false>},
                        {"orange_bullseye_bag", Bullseye<Tone::Rare, false>},
                        {"red_bullseye_bag", Bullseye<Tone::Red, false>},
                        {"violet_bullseye_bag", Bullseye<Tone::Epic, false>},
                        {"green_super_bullseye_bag", Bullseye<Tone::Green, true>},
                        {"blue_super_bullseye_bag", Bullseye<Tone::Common, true>},
                        {"orange_super_bullseye_bag", Bullseye<Tone::Rare, true>},
                        {"red_super_bullseye_bag", Bullseye<Tone::Red, true>},
                        {"violet_super_bullseye_bag", Bullseye<Tone::Epic, true>}};

}  // namespace

BagShape MakeBag(std::string_view picture) {
  // The whole name must match, so "red_free_bag" gets its own shape although it contains a colour.
  // "red_bag" isn't in the table and becomes a red backpack.
  const auto kind = std::ranges::find(kKinds, picture, &Kind::picture);
  if (kind != std::end(kKinds)) return kind->make();
  const std::optional<Tone> tone = art::ToneNamed(picture);
  return tone ? MakeBackpack(*tone) : MakeSilverBag();
}

}  // namespace ui::bags
