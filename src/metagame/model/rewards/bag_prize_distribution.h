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
  int32_t NumberOfStrings = 0;  // fixed strings also count as items
  int32_t NumberOfBoosters = 0, NumberOfFixedBoosters = 0;

  // These count the fixed boosters of some kinds.
  int32_t WildcardCommonCount = 0, WildcardRareCount = 0, WildcardEpicCount = 0, WildcardCharacterCount = 0,
          WildcardStringCount = 0, SMShardBrunoCount = 0;

  std::vector<BagItemPrize> Tickets;

  int32_t TotalItems() const {  // only those that are drawn
    return NumberOfRandomItems + NumberOfRandomItemWildcards + NumberOfFixedRandomItems;
  }
  bool IsWildcard() const;  // whether it always holds wildcards

  // `place` is named in errors. Unknown boosters are reported and not counted by kind.
  static MetagameBagPrizeDistribution Read(const json::Value& data, std::string_view place,
                                           const ItemConfigCollection& items,
                                           const MetagameBoostersConfig& boosters);
};

}  // namespace metagame
