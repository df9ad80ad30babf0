#include "ui/screens/offers/offer_words.h"

#include "metagame/caches/metagame_cache_collection.h"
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

assets::OfferTexts OfferTextsOf(const Services& services) {
  return assets::OfferTexts({.items = services->ItemAssets,
                             .bags = services->BagAssets,
                             .skins = services->Configs->SkinsConfig,
                             .tours = services->Configs->TourConfig,
                             .gemPriceOfBag = [shop = services->Caches->PlayerShopCache](
                                                  const std::string& bagType) -> std::optional<int32_t> {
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
