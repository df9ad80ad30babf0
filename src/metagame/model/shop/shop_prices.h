#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/shop/buy_info.h"

namespace json {
class Value;
}

namespace metagame {

// Gems for cards that a player lacks.
struct MissingCardPrices {
  std::map<ItemRarity, float> FactorByRarity;  // for one card
  int32_t RoundFactor = 0;                     // prices are multiples of it, and never less

  static MissingCardPrices Read(const json::Value& policy);
  int32_t GetTotalMissingCardsGemCostByRarity(int32_t cardAmount,
                                              ItemRarity rarity) const;  // 0: not for sale
};

// Copies of a card for its next level.
int32_t GetMissingCopies(const MetagameItemInfo& info, int32_t level, int32_t copiesOwned);

// Gems in place of coins that a player lacks. At no rate they can't be had: more than anybody owns.
int32_t ConvertSoftCurrencyToHardCurrency(int64_t coins, double coinsPerGem);

// What is taken of a player's balances: of tokens, or else of coins and gems.
struct Payment {
  int32_t SoftCurrency = 0, HardCurrency = 0;
  BuyInfo::CustomCurrency TokenCurrency;

  // With `useGems` they make up for what he lacks of coins.
  static Payment For(const BuyInfo& price, bool useGems, int64_t coinsHeld, double coinsPerGem);
};

// How much cheaper a pack is than at the usual amount for a unit of its price, in per cent; and how much of it
// comes free.
int32_t GetPercent(float amount, float price, float unitPrice);
int32_t GetFreePercent(float amount, float price, float unitPrice);

}  // namespace metagame
