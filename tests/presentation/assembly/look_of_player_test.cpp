#include <gtest/gtest.h>

#include "match/assembly/data/player_gameplay_profile.h"
#include "presentation/assembly/match_presentation.h"

namespace presentation {
namespace {

TEST(LookOfPlayer, IsThatOfHisSkinOrHisCharacter) {
  match::PlayerGameplayProfile player;
  EXPECT_NE(LookNameOf(player, true), LookNameOf(player, false));
  player.EquippedItems = {{"37f7510d-42fc-473c-b90d-60f4cf59480b", 1, match::ItemType::RACKET},
                          {"a1127ba0-4f79-4043-a161-1a28bedfd336", 1, match::ItemType::CHARACTER}};
  EXPECT_EQ(LookNameOf(player, true), "Wanda");
  player.EquippedSkin = "Nils";
  EXPECT_EQ(LookNameOf(player, false), "Nils");
}

}  // namespace
}  // namespace presentation
