#pragma once

#include "metagame/model/rewards/bag_item_prize.h"

namespace json {
class Value;
}

namespace metagame {

class ItemConfigCollection;
class MetagameBoostersConfig;

// What one kind of bag can hold, in one tour.
struct MetagameBagPrizeDistribution {
  int32_t MinGold = 0, MaxGold = 0, MinGems = 0, MaxGems = 0;
  int32_t NumberOfRandomItems = 0, NumberOfRandomItemWildcards = 0, NumberOfFixedRandomItems = 0;
  int32_t NumberOfFixedItems = 0;
  int32_t NumberOfStrings = 0;  // fixed ones are items, too
  int32_t NumberOfBoosters = 0, NumberOfFixedBoosters = 0;

  // Among the fixed boosters.
  int32_t WildcardCommonCount = 0, WildcardRareCount = 0, WildcardEpicCount = 0, WildcardCharacterCount = 0,
          WildcardStringCount = 0, SMShardBrunoCount = 0;

  std::vector<BagItemPrize> Tickets;

  int32_t TotalItems() const {  // that are drawn
    return NumberOfRandomItems + NumberOfRandomItemWildcards + NumberOfFixedRandomItems;
  }
  bool IsWildcard() const;  // it surely holds wildcards

  // `place` names it in errors. Unknown boosters are reported and not counted.
  static MetagameBagPrizeDistribution Read(const json::Value& data, std::string_view place,
                                           const ItemConfigCollection& items,
                                           const MetagameBoostersConfig& boosters);
};

}  // namespace metagame
