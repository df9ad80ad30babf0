/*
 * Builds and splits the ids of bags, gives checked access to the content of a RewardConfig, and
 * sums or groups rewards by category. Bag ids join their parts with one separator, so
 * CreateBagRewardId and PartOfMatchBag must agree on the format. The typed getters all go through
 * ContentOf, which turns a wrong category into an exception.
 */
#include "metagame/model/rewards/reward_config.h"

namespace metagame {
namespace {

constexpr std::string_view kSeparator = "::";

// Returns a part of "match::subtype::tour".
std::string_view PartOfMatchBag(std::string_view id, size_t part) {
  // For "match::king::Tour3" the separators are at 5 and 11. Part 1 is the 4 characters from 7,
  // "king", and part 2 is the rest from 13, "Tour3". The result is a view into `id`, so the
  // caller's text must outlive it.
  const size_t first = id.find(kSeparator);
  // If the first separator is missing, npos is passed on, so the single check below covers both
  // cases. "free::Tour1" has only one separator and throws.
  const size_t second = first == id.npos ? first : id.find(kSeparator, first + kSeparator.size());
  if (second == id.npos) throw core::Format("\"" + std::string(id) + "\" is no match bag");
  const size_t begin = first + kSeparator.size();
  return part == 1 ? id.substr(begin, second - begin) : id.substr(second + kSeparator.size());
}

template <class T>
const auto& ContentOf(const RewardConfig& config, RewardCategory category) {
  // Both the category and the stored type must fit. A config can hold a BoosterConfig under
  // another category, and then Booster() throws although the pointer is there. A null pointer is
  // refused as well, so the reference returned is valid.
  const auto* content = config.Category == category ? std::get_if<T>(&config.Content) : nullptr;
  if (!content || !*content) throw IncompatibleRewardConfigException(config.Id, category);
  return **content;
}

// Adds up the quantities of one category; 0 if the list has none.
int32_t QuantityOf(const RewardExtensions::Rewards& rewards, RewardCategory category) {
  int32_t quantity = 0;
  for (const auto& reward : rewards)
    if (reward->Category() == category) quantity += reward->Quantity;
  return quantity;
}

}  // namespace

// Id is declared first and therefore built first, while tourId and subtype still have their text.
// Moving Id below them in the struct would build it from strings that were already moved away.
BagRewardConfig::BagRewardConfig(BagConfigType type, std::string tourId, std::string subtype,
                                 MetagameBagPrizeDistribution prizeDistribution)
    : Id(CreateBagRewardId(type, tourId, subtype)),
      Type(type),
      TourId(std::move(tourId)),
      Subtype(std::move(subtype)),
      PrizeDistribution(std::move(prizeDistribution)) {}

// Only match bags put the subtype into the id; for the other types it is ignored. Other code
// compares these ids as text, so a changed format also changes which bags are found.
std::string BagRewardConfig::CreateBagRewardId(BagConfigType type, std::string_view tourId,
                                               std::string_view subtype) {
  std::string id;
  switch (type) {
    case BagConfigType::FreeBag: id = "free"; break;
    case BagConfigType::VictoryBag: id = "victory"; break;
    case BagConfigType::MatchBag: id.append("match").append(kSeparator).append(subtype); break;
    default: throw core::Argument("bag config type not found");
  }
  return id.append(kSeparator).append(tourId);
}

std::string_view BagRewardConfig::ExtractBagSubtype(std::string_view id) { return PartOfMatchBag(id, 1); }
std::string_view BagRewardConfig::ExtractBagTourId(std::string_view id) { return PartOfMatchBag(id, 2); }

IncompatibleRewardConfigException::IncompatibleRewardConfigException(std::string_view rewardId,
                                                                     RewardCategory category)
    : Error("Incompatible reward category: Reward " + std::string(rewardId) + " is not " +
            std::string(core::Name(category)) + ".") {}

const ItemConfig& RewardConfig::Item() const {
  return ContentOf<const ItemConfig*>(*this, RewardCategory::ItemRewardCategory);
}
const SkinConfig& RewardConfig::Skin() const {
  return ContentOf<const SkinConfig*>(*this, RewardCategory::SkinRewardCategory);
}
const BoosterConfig& RewardConfig::Booster() const {
  return ContentOf<const BoosterConfig*>(*this, RewardCategory::BoosterRewardCategory);
}
const BagRewardConfig& RewardConfig::Bag() const {
  return ContentOf<std::shared_ptr<const BagRewardConfig>>(*this, RewardCategory::BagRewardCategory);
}

int32_t RewardExtensions::GetSoftCurrencyQuantity(const Rewards& rewards) {
  return QuantityOf(rewards, RewardCategory::SoftCurrencyRewardCategory);
}
int32_t RewardExtensions::GetHardCurrencyQuantity(const Rewards& rewards) {
  return QuantityOf(rewards, RewardCategory::HardCurrencyRewardCategory);
}
std::map<RewardCategory, RewardExtensions::Rewards> RewardExtensions::MapByCategory(const Rewards& rewards) {
  std::map<RewardCategory, Rewards> categories;
  // The first reward of a category creates its list, so categories without rewards have no key in
  // the result. The lists share the reward objects with the input.
  for (const auto& reward : rewards) categories[reward->Category()].push_back(reward);
  return categories;
}

}  // namespace metagame
