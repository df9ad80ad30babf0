#pragma once

#include "engine/core/date_time.h"
#include "engine/core/ordered_map.h"

namespace json {
class Value;
}

namespace metagame {

struct PiggyBankRewardType {
  static constexpr std::string_view Soft = "soft", Hard = "hard", CommonCard = "common", RareCard = "rare",
                                    EpicCard = "epic", CharacterCard = "unique", String = "string";
};

struct PiggyBankReward {
  std::string Type;     // a PiggyBankRewardType
  std::string SubType;  // which string
  int32_t Amount = 0;   // at most
};

// One level of the bank.
struct PiggyBank {
  int32_t CostToOpen = 0, MaxPoints = 0;
  std::vector<PiggyBankReward> Rewards;
};

// A bag that grows with each other bag that its player opens, until he buys it. Its levels count from 1.
class MetagamePiggyBankConfig {
 public:
  static constexpr std::string_view BagType = "piggyBank";

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing

  core::TimeSpan TimeToExpire{};
  std::string MinTourID;
  double ThresholdToOpen = 0;  // the share of its points from which on it is for sale

  // What isn't configured is an error.
  const PiggyBank& GetConfig(std::string_view tourId, int32_t level) const;
  int32_t GetMaxLevel() const;
  int32_t GetPiggyBankLevelByIAP(std::string_view sku) const { return _iapToPiggyBankLevel.at(sku); }
  std::string_view GetIAPByPiggyBankLevel(int32_t level) const;  // empty: none

  bool IsValidChest(std::string_view bag) const { return _pointsPerChest.contains(bag); }
  int32_t GetChestPoints(std::string_view bag) const { return _pointsPerChest.at(bag); }

 private:
  core::OrderedMap<std::string, std::vector<PiggyBank>> _piggyBanks;  // by tour
  core::OrderedMap<std::string, int32_t> _pointsPerChest, _iapToPiggyBankLevel;
};

// Coins for the points of matches, also for sale.
class MetagameCoinsPiggyBankConfiguration {
 public:
  void UpdateConfig(const json::Value& data);

  std::string PurchasePackUUID;
  int32_t MaxPurchases = 0, WinsToEnable = 0, InitialCoins = 0;
  float FillingRatioMultiplier = 0, PurchaseRatioMultiplier = 0;

  // Coins for each point. What isn't configured is an error.
  int32_t GetSoftCurrencyPerPoints(std::string_view tourId, int32_t coinsInBank) const;

  // The rates of a tour depend on how many coins are in the bank.
  struct EarningRangeSpec {
    int32_t MinValue = 0, MaxValue = 0;  // below MaxValue; a negative one: no end
    int32_t Range = 0;                   // which of the tour's rates holds

    bool Contains(int32_t coins) const { return MinValue <= coins && (MaxValue < 0 || coins < MaxValue); }
  };
  std::vector<EarningRangeSpec> EarningRanges;
  std::map<std::string, std::vector<int32_t>, std::less<>> EarningsPerTourRange;
  std::map<std::string, std::string, std::less<>> TourToTourRange;
};

}  // namespace metagame
