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
  std::string SubType;  // the card's id if Type is String (racket strings)
  int32_t Amount = 0;   // when the bank is full
};

// One level of the bank.
struct PiggyBank {
  int32_t CostToOpen = 0, MaxPoints = 0;
  std::vector<PiggyBankReward> Rewards;
};

// A bag whose contents grow with each other bag that the player opens, until the player buys it. Its levels
// count from 1.
class MetagamePiggyBankConfig {
 public:
  static constexpr std::string_view BagType = "piggyBank";

  void UpdateConfig(const json::Value& data);  // a document without content changes nothing

  core::TimeSpan TimeToExpire{};
  std::string MinTourID;
  double ThresholdToOpen = 0;  // the share of its points at which it goes on sale

  // These throw for what isn't configured.
  const PiggyBank& GetConfig(std::string_view tourId, int32_t level) const;
  int32_t GetMaxLevel() const;
  int32_t GetPiggyBankLevelByIAP(std::string_view sku) const { return _iapToPiggyBankLevel.at(sku); }
  std::string_view GetIAPByPiggyBankLevel(int32_t level) const;  // empty if there is none

  bool IsValidChest(std::string_view bag) const { return _pointsPerChest.contains(bag); }
  int32_t GetChestPoints(std::string_view bag) const { return _pointsPerChest.at(bag); }

 private:
  core::OrderedMap<std::string, std::vector<PiggyBank>> _piggyBanks;  // by tour
  core::OrderedMap<std::string, int32_t> _pointsPerChest, _iapToPiggyBankLevel;
};

// A bank that collects coins for points in matches and is sold to the player.
class MetagameCoinsPiggyBankConfiguration {
 public:
  void UpdateConfig(const json::Value& data);

  std::string PurchasePackUUID;
  int32_t MaxPurchases = 0, WinsToEnable = 0, InitialCoins = 0;
  float FillingRatioMultiplier = 0, PurchaseRatioMultiplier = 0;

  // Returns the coins for each point. Throws for what isn't configured.
  int32_t GetSoftCurrencyPerPoints(std::string_view tourId, int32_t coinsInBank) const;

  // The rates of a tour depend on how many coins are in the bank.
  struct EarningRangeSpec {
    int32_t MinValue = 0, MaxValue = 0;  // MaxValue is excluded; a negative one means no upper end
    int32_t Range = 0;                   // which of the tour's rates applies

    bool Contains(int32_t coins) const { return MinValue <= coins && (MaxValue < 0 || coins < MaxValue); }
  };
  std::vector<EarningRangeSpec> EarningRanges;
  std::map<std::string, std::vector<int32_t>, std::less<>> EarningsPerTourRange;
  std::map<std::string, std::string, std::less<>> TourToTourRange;
};

}  // namespace metagame
