#pragma once

#include "engine/core/enumeration.h"
#include "metagame/model/shop/widget_free_reward_prize.h"

namespace json {
class Value;
}

namespace metagame {

// Where players are offered a reward for watching a video. Unknown must stay the last.
ENUM(MetagameAdPlacement, int32_t, EndMatch, FreeCoins, FreeStrings, WidgetFreeReward, BagSpeedUp,
     TowerOfFortuneContinue, DailyAdPack, LcmEntry, QuestReroll, Unknown)

// Converts placements from and to their names in documents and requests.
struct MetagameAdPlacementExtension {
  static constexpr std::pair<MetagameAdPlacement, std::string_view> kNames[] = {
      {MetagameAdPlacement::EndMatch, "endMatchVideoAds"},
      {MetagameAdPlacement::FreeCoins, "freeCoinsVideoAds"},
      {MetagameAdPlacement::FreeStrings, "freeStringsVideoAds"},
      {MetagameAdPlacement::WidgetFreeReward, "widgetFreeReward"},
      {MetagameAdPlacement::BagSpeedUp, "bagSpeedUpVideoAds"},
      {MetagameAdPlacement::TowerOfFortuneContinue, "towerOfFortuneContinueVideoAds"},
      {MetagameAdPlacement::DailyAdPack, "dailyPackVideoAds"},
      {MetagameAdPlacement::LcmEntry, "lcmEntryAds"},
      {MetagameAdPlacement::QuestReroll, "questRerollVideoAds"}};

  // Logs unknown names and returns Unknown.
  static MetagameAdPlacement GetMetagameAdPlacement(std::string_view name);
  static constexpr std::string_view GetDescription(MetagameAdPlacement placement) {
    for (const auto& [known, name] : kNames)
      if (known == placement) return name;
    ThrowNoName(placement);
  }

 private:
  [[noreturn]] static void ThrowNoName(MetagameAdPlacement placement);  // throws core::Argument
};

// How many videos players can watch in a period.
struct CompoundRateLimiter {
  int32_t limit = 0;
  std::string Namespace;
  int32_t ttl = 0;  // seconds
};

// Currency for a video: how probably it is offered, its amount, and the highest balance with which players
// get the offer.
struct AdsPrize {
  float chance = 0;
  int32_t value = 0, limit = 0;
};
struct FreeStringsAdsPrizeDesc {
  std::string Id;
  int32_t Quantity = 0;
};

// What a video gives. Each placement uses some of these fields.
struct AdsPrizes {
  struct Bag {
    std::string SubType;
    int32_t Quantity = 0;
  };
  struct EndMatchResult {
    AdsPrize win, lose;
  };
  AdsPrize currency;
  FreeStringsAdsPrizeDesc strings, wildcards;
  AdsPrizes::Bag bag;
  AdsPrizes::EndMatchResult endMatchResult;
};
struct AdsPrizeSegment {
  AdsPrizes Default;
  std::map<std::string, AdsPrizes, std::less<>> perTour;
};

// For each placement: what a video gives, and how many videos players can watch.
class MetagameAdsConfig {
 public:
  // Replaces all placements. Takes the document, or only its content.
  void UpdateConfig(const json::Value& data);

  // Replaces a placement's prizes for all tours. No-op if the placement isn't configured.
  void UpdatePrizeConfig(const json::Value& prizeConfig, MetagameAdPlacement placement);

  // These return empty prizes for what isn't configured.
  int32_t CoinsLimitForAdsForGold() const { return FreeCoins().limit; }  // players with more get no offer
  const AdsPrize& FreeCoins() const;
  const FreeStringsAdsPrizeDesc& FreeStrings() const;
  const AdsPrize& GetEndMatchAdsConfig(std::string_view tourId, bool wonMatch) const;
  WidgetFreeRewardPrizeDesc GetWidgetFreeRewardPrize(std::string_view tourId) const;
  const CompoundRateLimiter& RateLimiter(MetagameAdPlacement placement) const;

 private:
  struct Placement {
    CompoundRateLimiter rateLimiter;
    AdsPrizeSegment prizes;
  };
  const Placement& Of(MetagameAdPlacement placement) const;
  const AdsPrizes& PrizesOf(MetagameAdPlacement placement, std::string_view tourId = {}) const;

  std::map<MetagameAdPlacement, Placement> _placements;
};

}  // namespace metagame
