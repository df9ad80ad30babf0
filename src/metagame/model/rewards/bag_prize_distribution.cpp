/*
 * Reads what a kind of bag can hold and derives totals from its fixed contents. FIELDS fills the
 * plain numbers and two temporary maps of fixed items and boosters. Read then walks through these
 * maps, adding to the totals and, by asking the item and booster configurations, to the counts by
 * kind. IsWildcard relies on those counts.
 */
#include "metagame/model/rewards/bag_prize_distribution.h"

#include "engine/core/fields.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/rewards/bag_prize.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {
namespace {

// Adds the maps that are needed just while reading. Returning it as the base type from Read drops
// them and keeps the totals.
struct Distribution : MetagameBagPrizeDistribution {
  core::OrderedMap<std::string, int32_t> fixedItems, fixedBoosters;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;

FIELDS(metagame::Distribution, {"minSoftCurrency", &R::MinGold, Optional},
       {"maxSoftCurrency", &R::MaxGold, Optional}, {"minHardCurrency", &R::MinGems, Optional},
       {"maxHardCurrency", &R::MaxGems, Optional}, {"numberOfRandomItems", &R::NumberOfRandomItems, Optional},
       {"numberOfRandomWildcards", &R::NumberOfRandomItemWildcards, Optional},
       {"numberOfFixedRandomItems", &R::NumberOfFixedRandomItems, Optional},
       {"numberOfStrings", &R::NumberOfStrings, Optional},
       {"numberOfBoosters", &R::NumberOfBoosters, Optional}, {"fixedItems", &R::fixedItems, Optional},
       {"fixedBoosters", &R::fixedBoosters, Optional})

namespace metagame {

namespace {

// Returns the counter to raise for this kind of booster, or null for a kind without one. The
// pointer refers into `bag` and is valid as long as that is.
int32_t* CountOf(BoosterType type, MetagameBagPrizeDistribution& bag) {
  switch (type) {
    case BoosterType::WILDCARD_COMMON: return &bag.WildcardCommonCount;
    case BoosterType::WILDCARD_RARE: return &bag.WildcardRareCount;
    case BoosterType::WILDCARD_EPIC: return &bag.WildcardEpicCount;
    case BoosterType::WILDCARD_CHARACTER: return &bag.WildcardCharacterCount;
    case BoosterType::WILDCARD_STRING: return &bag.WildcardStringCount;
    case BoosterType::SM_SHARD_BRUNO: return &bag.SMShardBrunoCount;
    default: return nullptr;
  }
}

}  // namespace

bool MetagameBagPrizeDistribution::IsWildcard() const {
  // Looks at fixed wildcards alone. Randomly drawn ones, in NumberOfRandomItemWildcards, do not
  // count, nor do the shards.
  return WildcardCommonCount > 0 || WildcardRareCount > 0 || WildcardEpicCount > 0 ||
         WildcardCharacterCount > 0 || WildcardStringCount > 0;
}

MetagameBagPrizeDistribution MetagameBagPrizeDistribution::Read(const json::Value& data,
                                                                std::string_view place,
                                                                const ItemConfigCollection& items,
                                                                const MetagameBoostersConfig& boosters) {
  auto bag = json::Read<Distribution>(data, json::Complete, place);
  bag.Tickets = PrizeParser::FillTickets(data);
  for (const auto& [id, count] : bag.fixedItems) {
    bag.NumberOfFixedItems += count;
    // Adds to the number that the document gave: 2 from "numberOfStrings" and a fixed string with
    // a count of 3 make 5. An unknown item still counts as a fixed item, and HasItem keeps it from
    // being looked up.
    if (items.HasItem(id) && items.GetItemConfig(id).IsString()) bag.NumberOfStrings += count;
  }
  for (const auto& [id, count] : bag.fixedBoosters) {
    // Comes before the type lookup, so a booster of unknown type is still part of this total.
    bag.NumberOfFixedBoosters += count;
    // The try block is inside the loop so that one unknown booster does not stop the others from
    // being counted. Exceptions other than core::Argument leave Read.
    try {
      if (int32_t* const kind = CountOf(boosters.GetBoosterType(id), bag)) *kind += count;
    } catch (const core::Argument& error) {
      platform::ObservabilityToolsWrapper::RecordException(error, {{"bag", std::string(place)}});
    }
  }
  return bag;
}

}  // namespace metagame
