/*
 * Loads two kinds of piggy bank and looks up their values. MetagamePiggyBankConfig holds the banks
 * of each tour by level; its JSON is read into private structs first and then flattened into lists
 * of rewards. MetagameCoinsPiggyBankConfiguration is read directly into itself and finds a coin
 * rate from the tour and the coins already banked. Lookups that find no level or rate throw
 * core::OutOfRange, but an unmatched level in GetIAPByPiggyBankLevel gives an empty name.
 */
#include "metagame/model/shop/metagame_piggy_bank_config.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

// Base of the reward entries, from which only the upper bound is read.
struct Limit {
  int32_t max = 0;
};
struct Currency : Limit {
  std::string type;
};
struct RandomItems {
  core::OrderedMap<std::string, Limit> items;  // by rarity
};
struct FixedItem : Limit {
  std::string itemId;
};
struct Rewards {
  std::vector<Currency> currencies;
  std::vector<RandomItems> randomItemsByRarity;
  std::vector<FixedItem> fixedItems;
};
struct Level {
  int32_t costToOpen = 0, maxPoints = 0;
  Rewards rewards;
};
struct Bank {
  core::OrderedMap<std::string, std::vector<Level>> piggyBanks;
  core::TimeSpan timeToExpire{};
  std::string minTour;
  double thresholdToOpen = 0;
  core::OrderedMap<std::string, int32_t> pointsPerChest, iapToPiggyBankLevel;
};

}  // namespace
}  // namespace metagame

using json::Optional;
using CoinsBank = metagame::MetagameCoinsPiggyBankConfiguration;

// Currency and FixedItem take over this list through BaseFields, so their `max` sits beside `type`
// or `itemId` in the JSON.
FIELDS(metagame::Limit, {"max", &R::max})
FIELDS(metagame::Currency, {json::BaseFields<metagame::Limit>()}, {"type", &R::type})
FIELDS(metagame::RandomItems, {"items", &R::items})
FIELDS(metagame::FixedItem, {json::BaseFields<metagame::Limit>()}, {"itemId", &R::itemId})
FIELDS(metagame::Rewards, {"currencies", &R::currencies}, {"randomItemsByRarity", &R::randomItemsByRarity},
       {"fixedItems", &R::fixedItems})
FIELDS(metagame::Level, {"costToOpen", &R::costToOpen}, {"maxPoints", &R::maxPoints},
       {"rewards", &R::rewards})
FIELDS(metagame::Bank, {"piggyBanks", &R::piggyBanks}, {"timeToExpire", &R::timeToExpire},
       {"minTour", &R::minTour, Optional}, {"thresholdToOpen", &R::thresholdToOpen},
       {"pointsPerChest", &R::pointsPerChest}, {"iapToPiggyBankLevel", &R::iapToPiggyBankLevel})
FIELDS(CoinsBank::EarningRangeSpec, {"minValue", &R::MinValue}, {"maxValue", &R::MaxValue},
       {"range", &R::Range})
FIELDS(CoinsBank, {"purchasePack", &R::PurchasePackUUID}, {"maxPurchases", &R::MaxPurchases},
       {"minWinsToEnable", &R::WinsToEnable}, {"initialCoins", &R::InitialCoins},
       {"fillingRatioMultiplier", &R::FillingRatioMultiplier},
       {"purchaseMultiplier", &R::PurchaseRatioMultiplier}, {"earningRanges", &R::EarningRanges},
       {"earningsPerTourRange", &R::EarningsPerTourRange}, {"tourToTourRange", &R::TourToTourRange})

namespace metagame {

// Flattens the three kinds of rewards into one list: currencies, then random items, then fixed
// items. Random items put their rarity in the type's place and leave the item id empty. Fixed
// items all get the type String, so one with id "x" and max 3 becomes {String, "x", 3}.
static std::vector<PiggyBankReward> RewardsOf(const Rewards& document) {
  std::vector<PiggyBankReward> rewards;
  for (const Currency& currency : document.currencies) rewards.push_back({currency.type, "", currency.max});
  for (const RandomItems& random : document.randomItemsByRarity)
    for (const auto& [rarity, limit] : random.items) rewards.push_back({rarity, "", limit.max});
  for (const FixedItem& item : document.fixedItems)
    rewards.push_back({std::string(PiggyBankRewardType::String), item.itemId, item.max});
  return rewards;
}

void MetagamePiggyBankConfig::UpdateConfig(const json::Value& data) {
  if (data["content"].IsNull()) return;
  auto bank = json::Read<Bank>(data["content"], json::Complete, "piggy_bank");
  // Cleared because the loop appends: otherwise a second update would add its levels behind the
  // old ones. It comes after the read, so a document that fails to parse leaves the old banks.
  _piggyBanks.clear();
  // A tour with an empty list of levels never reaches the inner body and so gets no entry, as if
  // it weren't listed.
  for (const auto& [tour, levels] : bank.piggyBanks)
    for (const Level& level : levels)
      _piggyBanks[tour].push_back({level.costToOpen, level.maxPoints, RewardsOf(level.rewards)});
  TimeToExpire = bank.timeToExpire;
  MinTourID = std::move(bank.minTour);
  ThresholdToOpen = bank.thresholdToOpen;
  _pointsPerChest = std::move(bank.pointsPerChest);
  _iapToPiggyBankLevel = std::move(bank.iapToPiggyBankLevel);
}

// Levels count from 1: with three levels, 1 to 3 map to indexes 0 to 2, while 0 and 4 throw.
const PiggyBank& MetagamePiggyBankConfig::GetConfig(std::string_view tourId, int32_t level) const {
  const std::vector<PiggyBank>& levels = _piggyBanks.at(tourId);
  if (level < 1 || level > std::ssize(levels))
    throw core::OutOfRange("the piggy bank has no level " + std::to_string(level));
  return levels[level - 1];
}

// Counts the levels of the first tour in the map and takes that for all tours. Without tours the
// result is 0.
int32_t MetagamePiggyBankConfig::GetMaxLevel() const {
  return _piggyBanks.empty() ? 0 : static_cast<int32_t>(_piggyBanks.AtIndex(0).second.size());
}

// Searches the map backwards, from level to product, by scanning its values. If several products
// share a level, the first in the map's order is returned. The view points into the map's key, so
// it is valid only until the next UpdateConfig.
std::string_view MetagamePiggyBankConfig::GetIAPByPiggyBankLevel(int32_t level) const {
  const auto found =
      std::ranges::find(_iapToPiggyBankLevel, level, [](const auto& item) { return item.second; });
  return found == _iapToPiggyBankLevel.end() ? std::string_view() : found->first;
}

// Builds a complete new object before assigning it, so a read that throws changes nothing and no
// value from the previous document survives a successful one.
void MetagameCoinsPiggyBankConfiguration::UpdateConfig(const json::Value& data) {
  *this =
      json::Read<MetagameCoinsPiggyBankConfiguration>(data.At("content"), json::Complete, "coins_piggy_bank");
}

// Joins two lookups: the tour gives a tour range and its list of rates, and the coins give an
// earning range whose Range is the index into that list. If the tour's rates are 10, 8, 5 and the
// spec containing 150 coins has Range 1, the result is 8.
int32_t MetagameCoinsPiggyBankConfiguration::GetSoftCurrencyPerPoints(std::string_view tourId,
                                                                      int32_t coinsInBank) const {
  const auto tour = TourToTourRange.find(tourId);
  // A tour without a range gets end() as well, so one check below covers both failed lookups.
  const auto rates =
      tour == TourToTourRange.end() ? EarningsPerTourRange.end() : EarningsPerTourRange.find(tour->second);
  // If earning ranges overlap, the first that contains the amount is used.
  const auto range =
      std::ranges::find_if(EarningRanges, [&](const auto& spec) { return spec.Contains(coinsInBank); });
  // The order matters: both iterators are compared with end() before they are dereferenced, and
  // the index is checked at both bounds before it is used.
  if (rates == EarningsPerTourRange.end() || range == EarningRanges.end() || range->Range < 0 ||
      range->Range >= std::ssize(rates->second))
    throw core::OutOfRange("the coins piggy bank has no rate for " + std::string(tourId) + " with " +
                           std::to_string(coinsInBank) + " coins");
  return rates->second[range->Range];
}

}  // namespace metagame
