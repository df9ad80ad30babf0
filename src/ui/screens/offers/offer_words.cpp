/*
 * Composes an offer's words and store price from its metadata and reward. Titles and descriptions
 * each run through a chain of cases in which the first match returns, so the order of the cases
 * decides what the player reads. Phrases about outfits, bags and whole rewards come from a helper
 * that OfferTextsOf builds anew for each use out of the services' assets and configuration. No
 * state is kept between calls.
 */
#include "ui/screens/offers/offer_words.h"

#include "assets/factories/item_assets_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

LocalizedString Localized(const metagame::OfferText& text) {
  if (text.Key.empty()) return LocalizedString();
  const std::vector<core::Token> tokens(text.Tokens.begin(), text.Tokens.end());
  return Localizer::Localize(text.Key, tokens);
}

using metagame::OfferContentType;

// A limited offer with an outfit is titled as such even if the offer carries its own name.
// Otherwise that name beats the tour, outfit and item cases: an unlimited offer with both a name
// and an outfit shows the name.
LocalizedString OfferTitle(const Services& services, const metagame::Offer& offer, bool isPopup) {
  const metagame::OfferMetadata& metadata = offer.Metadata;
  const metagame::PackReward& reward = offer.Reward();
  const bool hasOutfit = !reward.Skins.empty();
  if (metadata.Customization.IsLimitedOffer && hasOutfit)
    return Localizer::Localize("limited_edition_character_offer_title");
  if (!metadata.Name.Key.empty()) return Localized(metadata.Name);
  const json::Value tour = metadata.Segmentation["tourId"];
  // A tour id that isn't text falls through to the cases below instead of being looked up.
  if (metadata.Customization.IsTourUnlock && tour.IsText())
    return Localizer::Localize("exclusive_tour_offer",
                               {services->Configs->TourConfig->GetTourById(tour.Text()).TourNumber});
  if (hasOutfit)
    return Localizer::Localize(isPopup ? "skin_character_special_offer" : "character_special_offer",
                               {OfferTextsOf(services).FormatSkinPrizeDescription(reward.Skins.front())});
  // Also guards the line below, which names only the first item and needs at least one.
  if (reward.Items.empty()) return Localizer::Localize("segmented_offer_default_name");
  return Localizer::Localize("character_special_offer",
                             {services->ItemAssets->GetItemName(reward.Items.begin()->first)});
}

LocalizedString OfferDescription(const Services& services, const metagame::Offer& offer) {
  const metagame::PackReward& reward = offer.Reward();
  const OfferContentType type = offer.ContentType();
  // Unlike in OfferTitle, the offer's own text comes before every other case, limited offers
  // included.
  if (!offer.Metadata.Description.Key.empty()) return Localized(offer.Metadata.Description);
  if (type == OfferContentType::BagItemOffer)
    return LocalizedString(OfferTextsOf(services).FormatCardStackPrizeDescription(reward));
  const bool isOfCharacter =
      type == OfferContentType::CharacterOffer || type == OfferContentType::CharacterUnlockedOffer;
  // The character wording below is built from the first item, so a character offer without items
  // is described by its reward as a whole.
  if (!isOfCharacter || reward.Items.empty())
    return LocalizedString(OfferTextsOf(services).FormatBigPrizeDescription(reward));

  const auto& [character, cards] = *reward.Items.begin();
  const LocalizedString name = services->ItemAssets->GetItemName(character);
  const LocalizedString stack = Localizer::Localize("item_cards_instantly", {cards, name});
  if (reward.Skins.empty()) return stack;
  // The limited wording is for players who don't have the character yet. Owners get the outfit and
  // the cards joined by a plus sign instead. Skins can't be empty here, which front() relies on.
  if (offer.Metadata.Customization.IsLimitedOffer &&
      !services->Caches->PlayerInventoryCache->HasItem(character))
    return Localizer::Localize("limited_edition_character_offer_description",
                               {name, offer.Metadata.Customization.CardLevel,
                                OfferTextsOf(services).FormatSkinPrizeDescription(reward.Skins.front())});
  return LocalizedString(Localizer::Localize("offer_outfit").Text + " + " + stack.Text, stack.Language);
}

assets::OfferTexts OfferTextsOf(const Services& services) {
  return assets::OfferTexts({.items = services->ItemAssets,
                             .bags = services->BagAssets,
                             .tours = services->Configs->TourConfig,
                             .gemPriceOfBag = [shop = services->Caches->PlayerShopCache](
                                                  const std::string& bagType) -> std::optional<int32_t> {
                               // The first pack stands for the bag's price. A bag without packs
                               // has no price at all, which differs from a price of zero.
                               const auto packs = shop->GetBagPacks(bagType);
                               if (packs.empty()) return std::nullopt;
                               return packs.front()->BuyInfo.HardCurrency;
                             }});
}

std::string PriceOf(const Services& services, const metagame::BuyInfo& price) {
  const auto& products = services->Configs->ShopConfig->Skus();
  const auto product = products.find(price.Sku);
  return product == products.end() ? "" : product->second.LocalizedPrice;
}

}  // namespace ui
