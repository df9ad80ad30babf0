/*
 * Computes gem prices for missing cards and coins, the split of a price into coins and gems, and
 * the percentages that advertise a pack. Results that could exceed an int32_t are capped, and a
 * missing rate for coins leads to the highest amount instead of a free purchase.
 */
#include "metagame/model/shop/shop_prices.h"

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "engine/core/ordered_map.h"
#include "metagame/model/items/item_names.h"

namespace metagame {
namespace {

struct Policy {
  core::OrderedMap<std::string, std::optional<float>> factorByRarity;
  // With 1, prices stay as they are, apart from the minimum of one gem.
  int32_t roundFactor = 1;
};

// Clamps before it converts, as a double beyond the range of int32_t has no valid conversion.
// Fractions are cut off.
int32_t ToAmount(double value) { return core::TruncToInt32(core::Clamp(value, 0, INT32_MAX)); }

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::Policy, {"factorByRarity", &R::factorByRarity, Optional},
       {"roundFactor", &R::roundFactor, Optional})

namespace metagame {

MissingCardPrices MissingCardPrices::Read(const json::Value& policy) {
  const Policy read = json::Read<Policy>(policy, json::Complete, "prices of missing cards");
  MissingCardPrices prices{.RoundFactor = read.roundFactor};
  // Skips names of unknown rarities. A factor without a value becomes 0, which takes that rarity
  // off sale.
  for (const auto& [name, factor] : read.factorByRarity)
    if (const ItemRarity rarity = MetagameItemRarityExtensions::GetRarity(name);
        rarity != ItemRarity::UNKNOWN)
      prices.FactorByRarity[rarity] = factor.value_or(0);
  return prices;
}

int32_t MissingCardPrices::GetTotalMissingCardsGemCostByRarity(int32_t cardAmount, ItemRarity rarity) const {
  const auto factor = FactorByRarity.find(rarity);
  if (cardAmount <= 0 || RoundFactor <= 0 || factor == FactorByRarity.end() || factor->second <= 0) return 0;
  const int32_t gems = ToAmount(factor->second * static_cast<float>(cardAmount));
  // Rounds down to a multiple, but never to 0. With a factor of 2.5 and a RoundFactor of 5, 7
  // cards come to 17 gems and cost 15, while 1 card comes to 2 gems and costs 5.
  return std::max(gems / RoundFactor * RoundFactor, RoundFactor);
}

int32_t GetMissingCopies(const MetagameItemInfo& info, int32_t level, int32_t copiesOwned) {
  return std::max(info.GetCopiesForNextLevel(level) - std::max(copiesOwned, 0), 0);
}

int32_t ConvertSoftCurrencyToHardCurrency(int64_t coins, double coinsPerGem) {
  if (coins <= 0) return 0;
  // Rounds up, so that a started gem is paid in full: 101 coins at 50 per gem cost 3 gems.
  return coinsPerGem > 0 ? ToAmount(std::ceil(static_cast<double>(coins) / coinsPerGem)) : INT32_MAX;
}

Payment Payment::For(const BuyInfo& price, bool useGems, int64_t coinsHeld, double coinsPerGem) {
  if (!price.TokenCurrency.IsEmpty()) return {.TokenCurrency = price.TokenCurrency};
  coinsHeld = std::max<int64_t>(coinsHeld, 0);
  const int64_t missing = price.SoftCurrency - coinsHeld;
  // Without `useGems` the full price comes back even if the player lacks coins, so the caller has
  // to compare it with the balance.
  if (!useGems || missing <= 0) return {price.SoftCurrency, price.HardCurrency, {}};
  // Added in 64 bits, as the conversion can already return INT32_MAX. For a price of 500 coins and
  // 10 gems, with 300 coins held and 50 coins per gem, the 200 missing coins add 4 gems: the
  // player pays 300 coins and 14 gems.
  const int64_t gems = int64_t{price.HardCurrency} + ConvertSoftCurrencyToHardCurrency(missing, coinsPerGem);
  return {static_cast<int32_t>(coinsHeld), static_cast<int32_t>(std::min<int64_t>(gems, INT32_MAX)), {}};
}

// The two percentages differ in their base. For 120 units at a price of 10, where 10 per price is
// usual, the ratio is 12: GetPercent gives 2 / 12, or 17, and GetFreePercent gives 2 / 10, or 20.
int32_t GetPercent(float amount, float price, float amountPerPrice) {
  const float ratio = amount / price;
  return core::RoundToInt32((ratio - amountPerPrice) * 100 / ratio);
}

int32_t GetFreePercent(float amount, float price, float amountPerPrice) {
  return core::RoundToInt32((amount / price / amountPerPrice - 1) * 100);
}

}  // namespace metagame
