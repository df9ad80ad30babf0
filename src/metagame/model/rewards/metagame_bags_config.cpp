/*
 * Turns the "content" of the bags document into configs of match, victory and free bags, and
 * answers questions about their prizes, waiting times and rerolls. The document is first read into
 * plain structs shaped like the JSON. UpdateConfig then converts these into the public configs,
 * reading each tour's prizes with the help of the item and booster configs. The getters only look
 * things up in what the last update stored.
 */
#include "metagame/model/rewards/metagame_bags_config.h"

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/rewards/player_bags.h"
#include "metagame/model/seasons/metagame_quests_config.h"

namespace metagame {
namespace {

// The part that the kinds of bags share. Prizes stay raw JSON here, because
// MetagameBagPrizeDistribution::Read also needs the items and boosters that UpdateConfig gets.
struct Bag {
  struct Tutorial {
    core::OrderedMap<std::string, json::Value> steps;
  };
  core::OrderedMap<std::string, float> itemProbabilities;
  core::OrderedMap<std::string, json::Value> tours;
  core::OrderedMap<std::string, Tutorial> tutorials;
};
struct MatchBag : Bag {
  int64_t unlockTime = 0;
};
struct VictoryBag : Bag {
  int32_t pointsToUnlock = 0, rewardTrackClaimScore = 0;
  std::string questChestPointsDifficulty;
};
struct FreeBag : Bag {
  int32_t claimInterval = 0;
};
struct MatchBags {
  core::OrderedMap<std::string, MatchBag> subType;
  std::vector<MatchChestAccelerationCost> accelerationCost;
};
struct Bags {
  MatchBags match;
  VictoryBag victory;
  FreeBag free;
  core::OrderedMap<std::string, int32_t> maxRerollsPerTour;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using metagame::Bag;

FIELDS(Bag::Tutorial, {"steps", &R::steps})
FIELDS(Bag, {"itemProbabilities", &R::itemProbabilities}, {"tours", &R::tours, Optional},
       {"tutorials", &R::tutorials, Optional})
FIELDS(metagame::MatchBag, {"unlockTime", &R::unlockTime}, {json::BaseFields<Bag>()})
FIELDS(metagame::VictoryBag, {"pointsToUnlock", &R::pointsToUnlock},
       {"rewardTrackClaimScore", &R::rewardTrackClaimScore},
       {"questChestPointsDifficulty", &R::questChestPointsDifficulty}, {json::BaseFields<Bag>()})
FIELDS(metagame::FreeBag, {"claimInterval", &R::claimInterval}, {json::BaseFields<Bag>()})
FIELDS(metagame::MatchChestAccelerationCost, {"hoursRemaining", &R::HoursRemaining},
       {"secondsPerGem", &R::SecondsPerGem})
FIELDS(metagame::MatchBags, {"subType", &R::subType}, {"accelerationCost", &R::accelerationCost})
FIELDS(metagame::Bags, {"match", &R::match}, {"victory", &R::victory}, {"free", &R::free},
       {"maxRerollsPerTour", &R::maxRerollsPerTour})

namespace metagame {

// Multiplies the rarity's probability by the number of items and cuts off the fraction: 0.25 of 10
// items is 2.5, which gives 2. So the counts of the rarities can add up to less than totalItems. A
// rarity without a probability gives 0.
int32_t BagConfig::GetTotalItemsPerRarity(ItemRarity rarity, int32_t totalItems) const {
  const auto probability = RarityToProbability.find(MetagameItemRarityExtensions::GetStringId(rarity));
  return probability == RarityToProbability.end()
             ? 0
             : core::TruncToInt32(probability->second * static_cast<float>(totalItems));
}

BagSummary BagConfig::GetSummary(std::string_view tourId) const {
  const MetagameBagPrizeDistribution& prizes = PrizePerTour.at(tourId);
  BagSummary summary{prizes.TotalItems(), prizes.NumberOfStrings, {}, prizes.Tickets};
  // Goes through the enum rather than RarityToProbability, so that rarities without a probability
  // get an entry of 0 too.
  for (const core::EnumMember& member : core::Members<ItemRarity>()) {
    const auto rarity = static_cast<ItemRarity>(member.value);
    summary.TotalPerRarity[rarity] = GetTotalItemsPerRarity(rarity, summary.TotalItems);
  }
  return summary;
}

// A tutorial id that PrizePerTour doesn't have also falls back to the tour. The tour itself isn't
// checked. The result refers to a string inside the bag, so the bag must outlive it.
const std::string& MatchBagConfig::PrizeKeyOf(const MetagameMatchBag& bag) const {
  return PrizePerTour.contains(bag.TutorialId) ? bag.TutorialId : bag.TourId;
}

int32_t VictoryBagConfig::GetQuestChestPoints(const MetagameQuestsConfig& quests,
                                              std::string_view tourId) const {
  return quests.GetQuestChestPoints(tourId, QuestType::Daily, QuestChestPointsDifficulty);
}

// Without "content" the former configs stay in force. Otherwise they are replaced, and pointers to
// match bag configs obtained earlier become invalid.
void MetagameBagsConfig::UpdateConfig(const json::Value& data, const ItemConfigCollection& items,
                                      const MetagameBoostersConfig& boosters) {
  if (!data.Contains("content")) return;
  auto bags = json::Read<Bags>(data["content"], json::Complete, "bags");
  // Fills the fields of BagConfig for whichever config type is passed in; the caller sets the
  // rest. Moves the probabilities out of the bag, so it can be used only once per bag. The place
  // only serves to build paths, such as "bags/victory/tours/" and the tour's id.
  const auto make = [&](auto config, BagConfigType type, Bag& bag, const std::string& place) {
    const auto add = [&](const std::string& id, const std::string& inside, const json::Value& prizes) {
      config.PrizePerTour[id] =
          MetagameBagPrizeDistribution::Read(prizes, "bags/" + place + inside, items, boosters);
    };
    config.Type = type;
    config.RarityToProbability = std::move(bag.itemProbabilities);
    // Tours and tutorials share one map. Tutorials are added later, so a tutorial with the same id
    // as a tour replaces its prizes.
    for (const auto& [tour, prizes] : bag.tours) add(tour, "/tours/" + tour, prizes);
    for (const auto& [id, tutorial] : bag.tutorials)  // if a tutorial has several steps, the last one counts
      for (const auto& [step, prizes] : tutorial.steps)
        add(id, "/tutorials/" + id + "/steps/" + step, prizes);
    return config;
  };

  std::vector<MatchBagConfig> matchBags;
  for (auto& [subType, bag] : bags.match.subType) {
    auto& config = matchBags.emplace_back(
        make(MatchBagConfig(), BagConfigType::MatchBag, bag, "match/subType/" + subType));
    config.SubType = subType;
    config.SecondsToOpen = bag.unlockTime;
  }
  auto victoryBag = make(VictoryBagConfig(), BagConfigType::VictoryBag, bags.victory, "victory");
  victoryBag.PointsToUnlock = bags.victory.pointsToUnlock;
  victoryBag.RewardTrackClaimScore = bags.victory.rewardTrackClaimScore;
  victoryBag.QuestChestPointsDifficulty =
      QuestUtils::StringToQuestDifficulty(bags.victory.questChestPointsDifficulty);
  // These are the last prizes to be read. Members are assigned only from here on, so a read that
  // throws leaves the former configs as they were.
  _freeBag = make(FreeBagConfig(), BagConfigType::FreeBag, bags.free, "free");
  _freeBag.ClaimInterval = bags.free.claimInterval;
  _matchBags = std::move(matchBags);
  _victoryBag = std::move(victoryBag);
  _accelerationCosts = std::move(bags.match.accelerationCost);
  // Hours ascend from here on: 5, 1, 3 becomes 1, 3, 5. Entries with equal hours keep the order of
  // the document.
  std::ranges::stable_sort(_accelerationCosts, {}, &MatchChestAccelerationCost::HoursRemaining);
  _maxRerolls = std::move(bags.maxRerollsPerTour);
}

// The pointer leads into _matchBags and is valid until the next update.
const MatchBagConfig* MetagameBagsConfig::GetMatchBagConfigWithType(std::string_view subType) const {
  const auto bag = std::ranges::find(_matchBags, subType, &MatchBagConfig::SubType);
  return bag == _matchBags.end() ? nullptr : &*bag;
}

// An unknown subtype gives 0, just like a bag without a waiting time. Use
// GetMatchBagConfigWithType to tell them apart.
int64_t MetagameBagsConfig::GetTotalSecondsToOpen(std::string_view subType) const {
  const MatchBagConfig* bag = GetMatchBagConfigWithType(subType);
  return bag ? bag->SecondsToOpen : 0;
}

// Caps the pack's rerolls at the limit of its bags' tour: 5 rerolls with a limit of 3 give 3.
int32_t MetagameBagsConfig::GetChestsRerolls(const PackReward& reward) const {
  return GetChestsRerolls(reward.ChestsTourId(), reward.ChestsRerolls);
}

// A tour without an entry has no limit. kUnlimitedRerolls is the greatest int32_t, so the std::min
// in GetChestsRerolls then keeps the requested number.
int32_t MetagameBagsConfig::GetMaxChestRerolls(std::string_view tourId) const {
  const auto most = _maxRerolls.find(tourId);
  return most == _maxRerolls.end() ? kUnlimitedRerolls : most->second;
}

}  // namespace metagame
