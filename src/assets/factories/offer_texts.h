#pragma once

#include "ui/kit/localization/localized_string.h"

namespace metagame {
class MetagameTourConfigs;
struct PackReward;
}  // namespace metagame

namespace assets {

class BagAssetsRepository;
class ItemAssetsFactory;

// Texts that say what offers contain.
class OfferTexts {
 public:
  struct Sources {
    std::shared_ptr<const ItemAssetsFactory> items;
    std::shared_ptr<const BagAssetsRepository> bags;
    std::shared_ptr<const metagame::MetagameTourConfigs> tours;
    std::function<std::optional<int32_t>(const std::string& bagType)> gemPriceOfBag;  // none: not for sale
  };

  explicit OfferTexts(Sources sources) : _sources(std::move(sources)) {}

  // Everything in a reward: "Carla + Gold bag - Tour 2 + Gems".
  std::string FormatBigPrizeDescription(const metagame::PackReward& reward) const {
    return Format(reward, false);
  }
  std::string FormatCardStackPrizeDescription(const metagame::PackReward& reward) const {  // "4x Carla"
    return Format(reward, true);
  }
  // Names only the reward's bags.
  std::string FormatSmallPrizeDescription(const metagame::PackReward& reward) const;

  ui::LocalizedString FormatSkinPrizeDescription(const std::string& skinId) const;
  ui::LocalizedString FormatCardStackItemPrizeDescription(const std::string& itemId, int32_t count) const;
  ui::LocalizedString FormatBagPrizeDescription(const std::string& bagType, int32_t amount = 1) const;
  ui::LocalizedString FormatBagPrizeInlineDescription(const metagame::PackReward& reward) const;
  ui::LocalizedString FormatBagPrizeMultilineDescription(const metagame::PackReward& reward) const;
  std::string FormatBagPrizesDescription(const metagame::PackReward& reward) const;  // without their tour
  static ui::LocalizedString FormatBagPrizesDescription();                           // for bags in general
  ui::LocalizedString FormatBagsTourDescription(std::string_view tourId) const;

  // Sorts by price, the dearest first. Bags that the shop doesn't sell come last.
  std::vector<std::string> OrderByPrice(std::vector<std::string> bagTypes) const;

  static std::string FormatPriceWithGemIcon(int32_t price);

 private:
  std::string Format(const metagame::PackReward& reward, bool withCounts) const;

  const Sources _sources;
};

// Groups offers that belong together, in the order of each group's first offer. `belongs(first, other)` says
// which do.
template <class T, class Belongs>
std::vector<std::vector<T>> GroupOffers(std::span<const T> offers, Belongs belongs) {
  std::vector<std::vector<T>> groups;
  std::vector<bool> isGrouped(offers.size());
  for (size_t first = 0; first < offers.size(); ++first) {
    if (isGrouped[first]) continue;
    groups.push_back({offers[first]});
    for (size_t i = first + 1; i < offers.size(); ++i) {
      if (isGrouped[i]) continue;
      const bool isRepeated = offers[i] == offers[first];
      if (!isRepeated && !belongs(offers[first], offers[i])) continue;
      isGrouped[i] = true;
      if (!isRepeated) groups.back().push_back(offers[i]);
    }
  }
  return groups;
}

}  // namespace assets
