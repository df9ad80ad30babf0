/*
 * Checks which look and which champion card a player's profile leads to. An equipped skin
 * outweighs the equipped character, and without either the flag passed along decides on the look.
 * The champion tests first load the shipped items, because the card is built from them.
 */
#include <gtest/gtest.h>

#include "assets/bundles/shipped_bundles.h"
#include "assets/factories/item_assets_factory.h"
#include "match/assembly/data/player_gameplay_profile.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/shown_champion.h"
#include "ui/theme/colors.h"

namespace presentation {
namespace {

TEST(LookOfPlayer, IsThatOfTheSkinOrTheCharacter) {
  match::PlayerGameplayProfile player;
  EXPECT_NE(LookNameOf(player, true), LookNameOf(player, false));
  // The racket comes first to show that the character is found by its type and not by its place in
  // the list.
  player.EquippedItems = {{"37f7510d-42fc-473c-b90d-60f4cf59480b", 1, match::ItemType::RACKET},
                          {"a1127ba0-4f79-4043-a161-1a28bedfd336", 1, match::ItemType::CHARACTER}};
  EXPECT_EQ(LookNameOf(player, true), "Wanda");
  player.EquippedSkin = "Nils";
  EXPECT_EQ(LookNameOf(player, false), "Nils");
}

TEST(ChampionOfPlayer, StandsBeforeTheirOwnColourAndALegendBeforeGold) {
  const auto items = core::Make<assets::ItemAssetsFactory>(assets::LoadShippedBundles());
  core::RunUntilEnded(items->LoadRemoteItems());
  match::PlayerGameplayProfile player;
  const auto shown = [&](const char* character) {
    // Replaces the whole list, so each call sees just one character.
    player.EquippedItems = {{character, 1, match::ItemType::CHARACTER}};
    return ChampionOf(player, true, *items);
  };
  const ShownChampion ines = shown("0cb1557e-8373-5591-8966-a2fa443ac3ff");
  EXPECT_EQ(ines.Picture, "portrait_Ines");
  // the champion's own colour; the shirt is white
  EXPECT_EQ(ines.Ground.At(0), core::Color::ParseHex("FF8FC0"));
  const ShownChampion odile = shown("41efafd9-2c2d-50a6-a3b7-419e63181de2");
  EXPECT_TRUE(odile.IsLegendary);
  EXPECT_EQ(odile.Ground.At(1), ui::theme::Tone::Gold.Fill().At(1));
  // The legendary character is still equipped here, so the skin has to win over the gold ground
  // too.
  player.EquippedSkin = "Coach";
  EXPECT_EQ(ChampionOf(player, false, *items).Ground.At(0), ShownChampion::OfLook("Coach").Ground.At(0));
}

}  // namespace
}  // namespace presentation
