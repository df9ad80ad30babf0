#pragma once

#include "engine/render/solids.h"

namespace ui::theme {
struct Tone;
}

namespace ui::bags {

// A closed bag, 0.7 to 0.9 m wide. It stands on the ground and looks towards -z.
struct BagShape {
  core::Vector3 hinge;  // where its lid turns
  float size = 1;       // scales everything else in this struct
  render::Solids body, lid;
};

// Makes the bag shown by the picture of that name. For names without a shape of their own, makes a backpack:
// in the colour that the name contains ("red_bag"), or else in silver.
BagShape MakeBag(std::string_view picture);
// For colours that operators chose or that a bag's name contains.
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
