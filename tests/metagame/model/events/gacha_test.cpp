/*
 * Checks how a gacha instance is read from JSON, how fallback types are parsed and how drawn
 * prizes are packed into rewards. Academy writes the one document that the first test reads, with
 * the player's level, draws and the code of the second prize spliced in, so that cases differ in
 * these alone. The other tests build their prizes and answers directly, and no test shares state
 * with another.
 */
#include "metagame/model/events/gacha.h"

#include <gtest/gtest.h>

namespace metagame {

// Level and draws are spliced in as bare JSON numbers, while secondCode lands between quotes. The
// pity counter stays at 49 of 50 whatever the arguments are.
static json::Value Academy(std::string_view level, std::string_view draws,
                           std::string_view secondCode = "gems") {
  return json::Parse(R"({"gachaInstanceInformation": {"id": "gacha-1", "startDate": "2030-01-01T00:00:00Z",
    "endDate": "2030-01-29T00:00:00Z", "removalDate": "2030-01-29T00:00:00Z", "tours": {"Tour1": {
      "prizes": [{"prizeCode": "coins", "prizeType": "SoftCurrency", "amount": 50},
                 {"prizeCode": ")" +
                     std::string(secondCode) + R"(", "prizeType": "HardCurrency", "amount": 5}],
      "levels": [{"jackpot": {"prizeCode": "first", "amount": 1}, "maxDraws": 10, "entryFee": 1,
                  "featuredCharacter": "", "featuredCharacterLeft": "carla",
                  "featuredCharacterRight": "00000000-0000-0000-0000-000000000000"},
                 {"jackpot": {"prizeCode": "second", "amount": 2}, "maxDraws": 20, "entryFee": 2}],
      "fallbacks": {"Tier1Skin": {"prizeCode": "coins", "amount": 9}},
      "pities": [{"id": "rare", "prizeCodes": ["gems"], "maxDraws": 50}]}}},
    "playerGachaInformation": {"tour": "Tour1", "level": )" +
                     std::string(level) + R"(, "draws": )" + std::string(draws) +
                     R"(, "pities": {"rare": {"draws": 49}}}})");
}

TEST(GachaTest, KnowsTheWayToTheNextPrizes) {
  // Levels -1 and 7 lie outside the document's two levels. The fees expected below, 1 and 2, show
  // that they end up at the first and the last level.
  const auto first = GachaInstance::Read(Academy("-1", "4")), last = GachaInstance::Read(Academy("7", "25"));
  EXPECT_EQ(first.EntryFee(), 1);
  EXPECT_EQ(last.EntryFee(), 2);
  // 4 of 10 draws give 0.4; the future value counts one more draw, 5 / 10 = 0.5.
  EXPECT_FLOAT_EQ(first.CurrentProgress(), 0.4f);
  EXPECT_FLOAT_EQ(first.FutureProgress(), 0.5f);
  // 25 draws exceed the level's 20, so 25 / 20 = 1.25 is cut to 1.
  EXPECT_FLOAT_EQ(last.CurrentProgress(), 1);
  EXPECT_EQ(first.CurrentLevel().GetFeaturedCharacterId(GachaCharacterPosition::LeftCharacter), "carla");
  EXPECT_EQ(first.CurrentLevel().GetFeaturedCharacterId(GachaCharacterPosition::RightCharacter), "");
  EXPECT_FALSE(last.CurrentLevel().HasValidCharacter());
  EXPECT_TRUE(first.IsJackpotPrize("Tour1", "second"));
  EXPECT_EQ(first.PullsLeftForPity(*first.CurrentPity()), 1);
  // The pity lists only prize codes; the amount of 5 comes from the "gems" entry among the tour's
  // prizes.
  EXPECT_EQ(first.PityPrize(*first.CurrentPity())->Amount, 5);

  for (const char* code : {"coins", "second"})  // codes that another prize and a jackpot already have
    EXPECT_THROW(GachaInstance::Read(Academy("0", "0", code)), core::DuplicateKey);
}

TEST(GachaTest, FallbackTypesAreNamesOrNumbers) {
  using enum GachaPrizeFallbackType;
  // A number counts only if a member has that value, and names must match in case, so "99" and
  // "tier1skin" both give None.
  for (const auto& [text, type] :
       {std::pair("Tier1Skin", Tier1Skin), {"3", Tier1Skin}, {"tier1skin", None}, {"99", None}, {"", None}}) {
    GachaNewPrizeResponseDTO answer;
    answer.FallbackType = text;
    EXPECT_EQ(answer.PrizeFallbackType(), type) << text;
  }
}

TEST(GachaTest, PacksWhatWasDrawn) {
  GachaPrize skin{.PrizeType = GachaPrizeType::SoftCurrency, .Amount = 30, .UsedFallback = true};
  skin.FallbackOriginalPrizeID = "skin";
  skin.FallbackOriginalPrizeType = GachaPrizeType::Skin;
  const std::vector<GachaPrize> prizes{
      skin,
      {.PrizeType = GachaPrizeType::SoftCurrency, .Amount = 20},
      {.PrizeType = GachaPrizeType::SignatureMove, .PrizeID = "smash", .Amount = 5},
      {.PrizeType = GachaPrizeType::SignatureMove, .PrizeID = "smash", .Amount = 5},
      {.PrizeType = GachaPrizeType::Chest, .Amount = 1, .Chest = "gold", .ChestTour = "Tour3"},
      {.PrizeType = GachaPrizeType::Token, .Amount = 2, .TokenKind = "free_kick"},
  };
  const PackReward pack = GachaPrizeExtensions::AsPackReward(prizes);
  // 30 coins from the fallback and 20 drawn as such.
  EXPECT_EQ(pack.SoftCurrency, 50);
  // Counts the two draws; adding up their amounts would give 10.
  EXPECT_EQ(pack.SignatureMoves.at("smash"), 2);
  EXPECT_EQ(pack.ChestsTourId(), "Tour3");

  const MetagameBagPrize bag = GachaPrizeExtensions::AsUngroupedBagPrize(prizes, pack);
  // The fallback's 30 coins appear as a draw of their own, which leaves 20 of the pack's 50.
  EXPECT_EQ(bag.SoftCurrency(), 20);
  EXPECT_EQ(bag.SkinFallbackDraws.front().CoinAmount, 30);
  EXPECT_EQ(bag.Tickets, (std::vector<BagItemPrize>{{"free_kick", 2}}));

  EXPECT_EQ(GachaPrize{}.WithFallback(skin).Tier, GachaPrize::kJackpotFallbackTier);
}

}  // namespace metagame
