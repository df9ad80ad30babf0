/*
 * Checks how the trades of spare cards and the skins are read from JSON, above all when values or
 * ids are unknown. Each test feeds a small document to UpdateConfig and then looks at the parsed
 * fields or at lookups by id.
 */
#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "metagame/model/items/metagame_maxed_card_trade_config.h"
#include "metagame/model/items/skin_config.h"

namespace metagame {
namespace {

TEST(CardsAndSkinsTest, TradesOfSpareCardsReadWhatThisVersionKnows) {
  MetagameMaxedCardTradeConfig trades;
  trades.UpdateConfig(json::Parse(R"({"content": {"refreshTime": "1h30m", "premiumRefreshTime": "1.5s",
      "tradeOptions": [{"rarity": 3, "quantity": 2}, {"rarity": 7}, {}],
      "fallbackTradeOptions": [{"itemId": "a", "tradeOptionType": 2}, {"tradeOptionType": 5}],
      "claimsCostProgression": [10, 20, 40]}})"));
  // 1 hour and 30 minutes are 5400 seconds; "1.5s" below loses its fraction, as times are kept in
  // whole seconds.
  EXPECT_EQ(trades.RefreshTime, 5400);
  EXPECT_EQ(trades.PremiumRefreshTime, 1);
  EXPECT_EQ(trades.TradeOptions[0].Rarity, ItemRarity::UNIQUE);
  // Neither a rarity without a member, here 7, nor a missing one fails the document; both become
  // UNKNOWN.
  EXPECT_EQ(trades.TradeOptions[1].Rarity, ItemRarity::UNKNOWN);
  EXPECT_EQ(trades.TradeOptions[2].Rarity, ItemRarity::UNKNOWN);
  EXPECT_EQ(trades.FallbackOptions[0].Type, TradeOptionType::HardCurrency);
  EXPECT_EQ(trades.FallbackOptions[1].Type, TradeOptionType::Unknown);
  EXPECT_EQ(trades.ClaimCostProgression, (std::vector<int32_t>{10, 20, 40}));
}

TEST(CardsAndSkinsTest, SkinsBelongToTheirCharacters) {
  SkinConfigCollection skins;
  skins.UpdateConfig(json::Parse(R"({"content": {
      "gold": {"id": "other", "name": "skin_gold", "equippableItem": "maya", "tier": 2},
      "ice": {"name": "skin_ice", "equippableItem": "tarek"},
      "fire": {"name": "skin_fire", "equippableItem": "maya"}}})"));
  std::string mayas;
  for (const SkinConfig* skin : skins.GetAllSkinsForCharacter("maya")) mayas += skin->Id + " ";
  // The id is the entry's key, so the "id" field with "other" has no effect.
  EXPECT_EQ(mayas, "gold fire ");
  EXPECT_TRUE(skins.GetAllSkinsForCharacter("bruno").empty());
  logging::Capture log;
  EXPECT_EQ(skins.GetSkinConfig("ice").SkinTier, 0);
  // An unknown skin gives a placeholder of tier -1, distinct from the 0 of a known skin without a
  // tier.
  EXPECT_EQ(skins.GetSkinConfig("mud").SkinTier, -1);
  EXPECT_EQ(log.Lines().size(), 1u);
}

}  // namespace
}  // namespace metagame
