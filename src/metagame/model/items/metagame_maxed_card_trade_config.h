#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace json {
class Value;
}

namespace metagame {

struct MaxedCardTradeOptionConfig {
  ItemRarity Rarity = ItemRarity::UNKNOWN;
  int32_t Quantity = 0;
};

ENUM(TradeOptionType, int32_t, Item, SoftCurrency, HardCurrency, Unknown)

struct MaxedCardTradeFallbackOptionConfig {
  std::string Id;  // of an item
  TradeOptionType Type = TradeOptionType::Unknown;
  int32_t Quantity = 0;
};

// Trades of spare copies of cards that can't be upgraded any more. Times are seconds.
struct MetagameMaxedCardTradeConfig {
  int32_t RefreshTime = 0, PremiumRefreshTime = 0, RefreshTimeTolerance = 0;
  std::vector<MaxedCardTradeOptionConfig> MinExceedingQuantity;  // spare copies that a trade needs
  std::vector<MaxedCardTradeOptionConfig> TradeOptions;          // copies that a trade gives
  std::vector<MaxedCardTradeFallbackOptionConfig> FallbackOptions;
  std::vector<int32_t> ClaimCostProgression;  // the price of each further trade

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing

  static ItemRarity RarityFromInt(int32_t rarity);
  static TradeOptionType TradeOptionTypeFromInt(int32_t type);
};

}  // namespace metagame
