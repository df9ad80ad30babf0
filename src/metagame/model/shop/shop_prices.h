#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace json {
class Value;
}

namespace metagame {

// Gems for cards that a player lacks.
struct MissingCardPrices {
  std::map<ItemRarity, float> FactorByRarity;  // for one card
  int32_t RoundFactor = 0;                     // prices are multiples of it, and never less

  static MissingCardPrices Read(const json::Value& policy);
  int32_t GetTotalMissingCardsGemCostByRarity(int32_t cardAmount, ItemRarity rarity) const;  // 0: not for sale
};

// Gems in place of coins that a player lacks. At no rate they can't be had: more than anybody owns.
int32_t ConvertSoftCurrencyToHardCurrency(int64_t coins, double coinsPerGem);

// How much cheaper a pack is than at the usual amount for a unit of its price, in per cent; and how much of it
// comes free.
int32_t GetPercent(float amount, float price, float unitPrice);
int32_t GetFreePercent(float amount, float price, float unitPrice);

}  // namespace metagame
