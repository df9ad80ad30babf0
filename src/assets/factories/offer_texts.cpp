/*
 * Turns a reward into localized text. Format() collects one piece per outfit, item, group of bags
 * and currency, and joins them. The bag methods build on each other: one names a single kind, the
 * next joins the kinds by price, and the inline and multiline forms add the tour, which all bags
 * of a reward share. Names, tours and prices come from _sources, so its pointers must be set.
 */
#include "assets/factories/offer_texts.h"

#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_label.h"
#include "engine/core/text.h"
#include "metagame/model/items/skin_config.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/rewards/pack_reward.h"
#include "ui/kit/localization/localizer.h"

namespace assets {

using ui::LocalizedString;
using ui::Localizer;

constexpr std::string_view kAnd = " + ";

// `withCounts` changes only the item texts; bags show their counts either way. Currencies are
// named without amounts.
std::string OfferTexts::Format(const metagame::PackReward& reward, bool withCounts) const {
  std::vector<std::string> prizes;
  for (const std::string& skin : reward.Skins) prizes.push_back(FormatSkinPrizeDescription(skin).Text);
  for (const auto& [id, count] : reward.Items)
    prizes.push_back(
        (withCounts ? FormatCardStackItemPrizeDescription(id, count) : _sources.items->GetItemName(id)).Text);
  if (!reward.Chests.empty()) prizes.push_back(FormatBagPrizeInlineDescription(reward).Text);
  if (reward.HasHardCurrency()) prizes.push_back(Localizer::Localize("prize_gems").Text);
  if (reward.HasSoftCurrency()) prizes.push_back(Localizer::Localize("prize_coins").Text);
  return core::Join(prizes, kAnd);
}

std::string OfferTexts::FormatSmallPrizeDescription(const metagame::PackReward& reward) const {
  // Without this check, a reward that has no bags would still give a separator and a tour label.
  return reward.Chests.empty() ? "" : FormatBagPrizeMultilineDescription(reward).Text;
}

LocalizedString OfferTexts::FormatSkinPrizeDescription(const std::string& skinId) const {
  return Localizer::Localize("prize_outfit", {_sources.items->GetSkinName(skinId)});
}

LocalizedString OfferTexts::FormatCardStackItemPrizeDescription(const std::string& itemId,
                                                                int32_t count) const {
  return Localizer::Localize("offer_cards", {count, _sources.items->GetItemName(itemId)});
}

// An unknown type serves as its own localization key. Amounts below 2 give the plain title, while
// 3 puts "3x " before it.
LocalizedString OfferTexts::FormatBagPrizeDescription(const std::string& bagType, int32_t amount) const {
  const auto bag = _sources.bags->GetBagAssetsByType(bagType);
  const LocalizedString title =
      Localizer::Localize("shop_arena_bag_title", {Localizer::Localize(bag ? bag->NameKey : bagType)});
  return amount < 2 ? title : LocalizedString(std::to_string(amount) + "x " + title.Text);
}

// Kinds with an amount of 0 are left out. Each ordered type must have an entry in Chests, or at()
// throws.
std::string OfferTexts::FormatBagPrizesDescription(const metagame::PackReward& reward) const {
  std::vector<std::string> bags;
  for (const std::string& type : OrderByPrice(reward.OrderedChests()))
    if (const int32_t amount = reward.Chests.at(type); amount > 0)
      bags.push_back(FormatBagPrizeDescription(type, amount).Text);
  return core::Join(bags, kAnd);
}

LocalizedString OfferTexts::FormatBagPrizesDescription() { return Localizer::Localize("prize_bag"); }

LocalizedString OfferTexts::FormatBagPrizeInlineDescription(const metagame::PackReward& reward) const {
  return LocalizedString(FormatBagPrizesDescription(reward) + " - " +
                         FormatBagsTourDescription(reward.ChestsTourId()).Text);
}

LocalizedString OfferTexts::FormatBagPrizeMultilineDescription(const metagame::PackReward& reward) const {
  // This counts kinds, not bags: five bags of one kind stay on one line, while two kinds move the
  // tour to a second line.
  if (reward.Chests.size() < 2) return FormatBagPrizeInlineDescription(reward);
  return LocalizedString(FormatBagPrizesDescription(reward) + "\n" +
                         FormatBagsTourDescription(reward.ChestsTourId()).Text);
}

LocalizedString OfferTexts::FormatBagsTourDescription(std::string_view tourId) const {
  return GetTourLabel(_sources.tours->GetTourById(tourId));
}

// An empty optional compares less than any number, so greater() puts it last: prices of 50, none
// and 200 become 200, 50, none. Equal prices keep their input order. The price function runs again
// for each comparison.
std::vector<std::string> OfferTexts::OrderByPrice(std::vector<std::string> bagTypes) const {
  std::ranges::stable_sort(bagTypes, std::greater(), _sources.gemPriceOfBag);
  return bagTypes;
}

std::string OfferTexts::FormatPriceWithGemIcon(int32_t price) {
  return std::to_string(price) + "<sprite name=\"gem\">";
}

}  // namespace assets
