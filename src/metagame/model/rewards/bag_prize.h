#pragma once

#include "metagame/model/rewards/bag_item_prize.h"
#include "metagame/model/rewards/reward_base.h"

namespace metagame {

// A skin that the player had already, with the coins that he gets for it.
struct SkinFallbackDraw {
  std::string SkinId;
  int32_t CoinAmount = 0;
};

// What was in a bag.
struct MetagameBagPrize {
  std::string Id;  // of its opening
  int32_t BaseSoftCurrency = 0, HardCurrency = 0;
  int32_t WildcardCapConvertedSoftCurrency = 0;  // in place of wildcards above their cap
  std::vector<BagItemPrize> Items, Boosters, Tickets, Titles;
  RewardList RewardContent;  // the same once more, with what became of wildcards

  // Some bags show their draws one by one.
  std::vector<int32_t> SeparateSoftCurrencyDraws, SeparateHardCurrencyDraws;
  std::vector<SkinFallbackDraw> SkinFallbackDraws;

  int32_t SoftCurrency() const { return BaseSoftCurrency + WildcardCapConvertedSoftCurrency; }

  // From the answer to an opening: {"openingChestId", "rewardContent", "reward": {…}}.
  static MetagameBagPrize Read(const json::Value& response);
  static int32_t ComputeWildcardCapConvertedSoftCurrency(const RewardList& rewardContent);
};

// Lists of prizes come in several shapes: [{"ticketID", "quantity"}] or {id: quantity}, titles also as texts
// or a single one. Missing ones are empty.
struct PrizeParser {
  static std::vector<BagItemPrize> FillTickets(const json::Value& reward);  // of "tickets"
  static std::vector<BagItemPrize> FillTitles(const json::Value& reward);   // of "titles" or "playerTitle"
};

}  // namespace metagame
