#pragma once

#include "metagame/model/rewards/bag_item_prize.h"
#include "metagame/model/rewards/reward_base.h"

namespace metagame {

// A drawn skin that the player already had, and the coins that they get instead.
struct SkinFallbackDraw {
  std::string SkinId;
  int32_t CoinAmount = 0;
};

// What was in a bag.
struct MetagameBagPrize {
  std::string Id;  // identifies the opening
  int32_t BaseSoftCurrency = 0, HardCurrency = 0;
  int32_t WildcardCapConvertedSoftCurrency = 0;  // coins for wildcards above their cap
  std::vector<BagItemPrize> Items, Boosters, Tickets, Titles;
  RewardList RewardContent;  // the same prizes as a list, which says what became of surplus wildcards

  // For bags that show each draw separately.
  std::vector<int32_t> SeparateSoftCurrencyDraws, SeparateHardCurrencyDraws;
  std::vector<SkinFallbackDraw> SkinFallbackDraws;

  int32_t SoftCurrency() const { return BaseSoftCurrency + WildcardCapConvertedSoftCurrency; }

  // Reads the answer to an opening: {"openingChestId", "rewardContent", "reward": {…}}.
  static MetagameBagPrize Read(const json::Value& response);
  static int32_t ComputeWildcardCapConvertedSoftCurrency(const RewardList& rewardContent);
};

// Reads lists of prizes, which come in several shapes: [{"ticketId", "quantity"}] or {id: quantity}. Titles
// can also be a list of texts, or a single text. Missing lists are empty.
struct PrizeParser {
  static std::vector<BagItemPrize> FillTickets(const json::Value& reward);  // from "tickets"
  static std::vector<BagItemPrize> FillTitles(const json::Value& reward);   // from "titles" or "playerTitle"
};

}  // namespace metagame
