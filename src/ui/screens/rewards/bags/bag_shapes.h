#pragma once

#include "engine/render/solids.h"

namespace ui::theme {
struct Tone;
}

namespace ui::bags {

// A closed bag, 0.7 to 0.9 m wide. It stands on the ground and looks towards -z.
struct BagShape {
  core::Vector3 hinge;  // where its lid turns
  float size = 1;       // of what is said here
  render::Solids body, lid;
};

// Of the kind whose picture has that name. Whatever has no shape of its own is a backpack: in the name's
// colour, if it says one ("red_bag"), or else in silver.
BagShape MakeBag(std::string_view picture);
// In colours that operators chose.
BagShape MakeBackpack(const theme::Tone& tone);

// Won in matches and sold in the shop.
BagShape MakeSilverBag();
BagShape MakeGoldBag();
BagShape MakeKingBag();
BagShape MakePlatinumBag();

// Gifts and events.
BagShape MakeFirstBag();
BagShape MakeFreeBag();
BagShape MakeWoodenBag();
BagShape MakePiggyBag();
BagShape MakePrismBag();
BagShape MakeTowerBag();

// A cover in the shape of a racket: its stars, from 1 to 4, tell the rarity.
BagShape MakeSuperBag(const theme::Tone& tone, int stars);
// A target; the super one has a golden rim and stars.
BagShape MakeBullseyeBag(const theme::Tone& tone, bool isSuper);

}  // namespace ui::bags
