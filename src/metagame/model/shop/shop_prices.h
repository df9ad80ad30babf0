#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/shop/buy_info.h"

namespace json {
class Value;
}

namespace metagame {

// Prices in gems for cards that a player lacks.
struct MissingCardPrices {
  std::map<ItemRarity, float> FactorByRarity;  // for one card
  int32_t RoundFactor = 0;                     // prices are multiples of it, and at least as high

  static MissingCardPrices Read(const json::Value& policy);
  // Returns 0 if cards of this rarity aren't for sale.
  int32_t GetTotalMissingCardsGemCostByRarity(int32_t cardAmount, ItemRarity rarity) const;
};

// Returns how many copies of a card the player lacks for its next level.
int32_t GetMissingCopies(const MetagameItemInfo& info, int32_t level, int32_t copiesOwned);

// Returns the gems that replace missing coins. Without a valid rate this is more than anybody owns.
int32_t ConvertSoftCurrencyToHardCurrency(int64_t coins, double coinsPerGem);

// What a purchase takes from the player's balances: tokens, or else coins and gems.
struct Payment {
  int32_t SoftCurrency = 0, HardCurrency = 0;
  BuyInfo::CustomCurrency TokenCurrency;

  // With `useGems`, gems replace the coins that the player lacks.
  static Payment For(const BuyInfo& price, bool useGems, int64_t coinsHeld, double coinsPerGem);
};

// Compare a pack with the usual offer, which gives `amountPerPrice` for each unit of the price. GetPercent
// returns by how many per cent the pack is cheaper, GetFreePercent how many per cent more it contains.
int32_t GetPercent(float amount, float price, float amountPerPrice);
int32_t GetFreePercent(float amount, float price, float amountPerPrice);

}  // namespace metagame
