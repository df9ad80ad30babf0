#pragma once

#include "engine/core/enumeration.h"
#include "metagame/model/shop/widget_free_reward_prize.h"

namespace json {
class Value;
}

namespace metagame {

// Where players are offered a video for something. Unknown stays the last.
ENUM(MetagameAdPlacement, int32_t, EndMatch, FreeCoins, FreeStrings, WidgetFreeReward, BagSpeedUp,
     TowerOfFortuneContinue, DailyAdPack, LcmEntry, QuestReroll, Unknown)

// By the names that documents and requests know.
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

  static MetagameAdPlacement GetMetagameAdPlacement(std::string_view name);  // Unknown, and a line in the log
  static constexpr std::string_view GetDescription(MetagameAdPlacement placement) {
    for (const auto& [known, name] : kNames)
      if (known == placement) return name;
    ThrowNoName(placement);
  }

 private:
  [[noreturn]] static void ThrowNoName(MetagameAdPlacement placement);  // core::Argument
};

// How many videos in how much time.
struct CompoundRateLimiter {
  int32_t limit = 0;
  std::string Namespace;
  int32_t ttl = 0;  // seconds
};

// Currency for a video: its amount, how probably it is offered, and up to which balance.
struct AdsPrize {
  float chance = 0;
  int32_t value = 0, limit = 0;
};
struct FreeStringsAdsPrizeDesc {
  std::string Id;
  int32_t Quantity = 0;
};

// What a video gives: each placement has some of these.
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

// What videos give, and how many there are. After a login each placement has what the back end says of it.
class MetagameAdsConfig {
 public:
  void UpdateConfig(const json::Value& data);  // the document, or its content alone

  // Another prize for a placement, with all its tours. Nothing for one that isn't configured.
  void UpdatePrizeConfig(const json::Value& prizeConfig, MetagameAdPlacement placement);

  // What isn't configured gives nothing.
  int32_t CoinsLimitForAdsForGold() const { return FreeCoins().limit; }  // richer players are offered none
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
