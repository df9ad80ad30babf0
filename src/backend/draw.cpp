#include "backend/draw.h"

#include "engine/core/fields.h"
#include "metagame/model/items/item_names.h"

namespace backend {

using metagame::BagConfig;
using metagame::ItemConfig;
using metagame::ItemRarity;
using metagame::MetagameConfigCollection;

namespace {

// The part of a bag's prizes that only the back end reads.
struct Details {
  int32_t numberOfDifferentItems = 0;  // 0: as many as possible
  metagame::PackReward::Amounts fixedItems, fixedBoosters;
};

constexpr ItemRarity kRarities[] = {ItemRarity::COMMON, ItemRarity::RARE, ItemRarity::EPIC,
                                    ItemRarity::UNIQUE};
using Counts = std::map<ItemRarity, int32_t>;

int32_t Between(PrizeRandom& random, int32_t min, int32_t max) {
  return max > min ? min + static_cast<int32_t>(random.NextDouble() * (max - min + 1)) : min;
}
template <class T>
const T& OneOf(PrizeRandom& random, const std::vector<T>& list) {
  return list[Between(random, 0, static_cast<int32_t>(list.size()) - 1)];
}

// Players get the promised number of cards of each rarity first. The rest makes up for rounding: on average,
// each rarity comes as often as its probability says.
Counts DrawRarities(const BagConfig& bag, int32_t count, PrizeRandom& random) {
  Counts counts;
  std::map<ItemRarity, double> missing;
  double sum = 0;
  int32_t left = count;
  for (const ItemRarity rarity : kRarities) {
    const auto probability =
        bag.RarityToProbability.find(metagame::MetagameItemRarityExtensions::GetStringId(rarity));
    if (probability == bag.RarityToProbability.end()) continue;
    const int32_t promised = std::min(bag.GetTotalItemsPerRarity(rarity, count), left);
    counts[rarity] = promised;
    left -= promised;
    sum += missing[rarity] = std::max(double{probability->second} * count - promised, 0.0);
  }
  for (; left > 0; --left) {
    double at = random.NextDouble() * sum;
    ItemRarity drawn = ItemRarity::COMMON;
    for (const auto& [rarity, share] : missing) {
      if (share <= 0) continue;
      drawn = rarity;
      if ((at -= share) < 0) break;
    }
    ++counts[drawn];
  }
  return counts;
}

}  // namespace
}  // namespace backend

FIELDS(backend::Details, {"numberOfDifferentItems", &R::numberOfDifferentItems},
       {"fixedItems", &R::fixedItems}, {"fixedBoosters", &R::fixedBoosters})

namespace backend {

std::vector<const ItemConfig*> CardsInBags(const Services& services, ItemRarity rarity,
                                           std::string_view tour) {
  const MetagameConfigCollection& configs = services.documents.Configs();
  const auto now = core::DateTime::FromUnixSeconds(services.clock.Now());
  const metagame::TourConfig& known = configs.TourConfig->GetTourById(tour);
  const bool isOfAll =
      configs.TourConfig->IsListed(tour) && known.TourId.empty();  // true for the grand tour while it is off
  const int32_t number = isOfAll ? std::numeric_limits<int32_t>::max() : std::max(known.TourNumber, 1);
  std::vector<const ItemConfig*> cards;
  for (const auto& [id, card] : configs.ItemsConfig->GetConfigs()) {
    const metagame::MetagameItemInfo& info = card.MetagameInfo;
    if (info.Rarity == rarity && info.Is(metagame::ItemCategory::REWARDABLEITEM) && !card.IsString() &&
        !card.IsStarterItem() && info.UnlockTourNumber() <= number && !configs.ItemsConfig->IsSecondary(id) &&
        info.MayBeDrawn(now))
      cards.push_back(&card);
  }
  return cards;
}

std::string_view WildcardOf(ItemRarity rarity) {
  using Boosters = metagame::MetagameBoostersConfig;
  switch (rarity) {
    case ItemRarity::RARE: return Boosters::kWildcardRareId;
    case ItemRarity::EPIC: return Boosters::kWildcardEpicId;
    case ItemRarity::UNIQUE: return Boosters::kWildcardCharacterId;
    case ItemRarity::COMMON: return Boosters::kWildcardCommonId;
    default: return {};
  }
}

std::vector<const ItemConfig*> StringsInBags(const Services& services) {
  std::vector<const ItemConfig*> strings =
      services.documents.Configs().ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING);
  std::erase_if(strings, [](const ItemConfig* string) {
    return !string->MetagameInfo.Is(metagame::ItemCategory::REWARDABLEITEM);
  });
  return strings;
}

metagame::PackReward::Amounts DrawCards(Services& services, Counts counts, int32_t different,
                                        std::string_view tour) {
  PrizeRandom& random = services.random;
  std::map<ItemRarity, std::vector<const ItemConfig*>> cards;
  for (const ItemRarity rarity : kRarities) cards[rarity] = CardsInBags(services, rarity, tour);
  for (const ItemRarity rarity : kRarities)  // common cards replace rarities that the tour doesn't have
    if (cards[rarity].empty()) counts[ItemRarity::COMMON] += std::exchange(counts[rarity], 0);

  // Each rarity gets at least one kind of card, and the more frequent ones get more.
  std::map<ItemRarity, int32_t> kinds;
  for (const auto& [rarity, count] : counts) kinds[rarity] = std::min(count, 1);
  const auto sum = [&] {
    return std::accumulate(kinds.begin(), kinds.end(), 0,
                           [](int32_t n, auto& kind) { return n + kind.second; });
  };
  while (different == 0 || sum() < different) {
    ItemRarity next = ItemRarity::UNKNOWN;
    for (const auto& [rarity, count] : counts)
      if (kinds[rarity] < std::min(count, static_cast<int32_t>(cards[rarity].size())) &&
          (next == ItemRarity::UNKNOWN || count * kinds[next] > counts[next] * kinds[rarity]))
        next = rarity;
    if (next == ItemRarity::UNKNOWN) break;
    ++kinds[next];
  }

  metagame::PackReward::Amounts drawn;
  for (const auto& [rarity, count] : counts) {
    auto& pool = cards[rarity];
    if (pool.empty()) continue;
    for (int32_t i = 0; i < kinds[rarity]; ++i)
      std::swap(pool[i], pool[Between(random, i, static_cast<int32_t>(pool.size()) - 1)]);
    for (int32_t i = 0; i < count; ++i)
      ++drawn[pool[i < kinds[rarity] ? i : Between(random, 0, kinds[rarity] - 1)]->Id];
  }
  return drawn;
}

metagame::PackReward::Amounts DrawCards(Services& services, Counts counts, std::string_view tour) {
  constexpr int32_t copiesOfEach = 5;
  int32_t cards = 0;
  for (const auto& [rarity, count] : counts) cards += count;
  return DrawCards(services, std::move(counts), (cards + copiesOfEach - 1) / copiesOfEach, tour);
}

static Details DetailsOf(const json::Value& bags, const BagConfig& bag, std::string_view tour) {
  using enum metagame::BagConfigType;
  const json::Value& document =
      bag.Type == MatchBag
          ? bags["match"]["subType"][static_cast<const metagame::MatchBagConfig&>(bag).SubType]
          : bags[bag.Type == VictoryBag ? "victory" : "free"];
  if (const json::Value* prizes = document["tours"].Find(tour)) return json::Read<Details>(*prizes);
  const std::span steps = document["tutorials"][tour]["steps"].Members();
  return json::Read<Details>(steps.back().value);
}

metagame::PackReward Draw(Services& services, const BagConfig& bag, std::string_view tour) {
  const MetagameConfigCollection& configs = services.documents.Configs();
  PrizeRandom& random = services.random;
  const metagame::MetagameBagPrizeDistribution& prizes = bag.PrizePerTour.at(tour);
  const Details details = DetailsOf(services.documents.Content("bags"), bag, tour);
  metagame::PackReward reward;
  reward.SoftCurrency = Between(random, prizes.MinGold, prizes.MaxGold);
  reward.HardCurrency = Between(random, prizes.MinGems, prizes.MaxGems);
  reward.Items = details.fixedItems;
  reward.Boosters = details.fixedBoosters;
  for (const metagame::BagItemPrize& ticket : prizes.Tickets) reward.Tickets[ticket.Id] += ticket.Quantity;

  const int32_t cards = prizes.NumberOfRandomItems + prizes.NumberOfFixedRandomItems;
  for (const auto& [id, count] :
       DrawCards(services, DrawRarities(bag, cards, random), details.numberOfDifferentItems, tour))
    reward.Items[id] += count;
  for (const auto& [rarity, count] : DrawRarities(bag, prizes.NumberOfRandomItemWildcards, random))
    if (count > 0) reward.Boosters[std::string(WildcardOf(rarity))] += count;

  const std::vector<const ItemConfig*> strings = StringsInBags(services);
  int32_t fixedStrings = 0;  // fixed strings count towards NumberOfStrings
  for (const auto& [id, count] : details.fixedItems)
    if (configs.ItemsConfig->HasItem(id) && configs.ItemsConfig->GetItemConfig(id).IsString())
      fixedStrings += count;
  for (int32_t i = fixedStrings; i < prizes.NumberOfStrings && !strings.empty(); ++i)
    ++reward.Items[OneOf(random, strings)->Id];

  std::vector<std::string> boosters;
  for (const auto& [id, booster] : configs.BoostersConfig->GetAllBoosters())
    if (configs.BoostersConfig->IsEquipable(id)) boosters.push_back(id);
  for (int32_t i = 0; i < prizes.NumberOfBoosters && !boosters.empty(); ++i)
    ++reward.Boosters[OneOf(random, boosters)];
  return reward;
}

}  // namespace backend
