#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/rolling_offer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/rolling_offer_assets.h"
#include "ui/screens/shop/offers_view.h"
#include "ui/screens/shop/sections/sections.h"

namespace ui {

namespace {

using Offers = ShopOffersViewController::Offers;

// The first one names it, and its clock runs. Another set of offers is another section.
ShopSectionPlan PlanOffers(const ShopRef& shop, Offers offers,
                           std::shared_ptr<metagame::RollingOffer> chain = nullptr) {
  const auto first = offers[0];
  const auto clock = shop->Hub->Services->Clock;
  std::string key;
  for (const auto& offer : offers) key += offer->UniqueId + "/";
  return {.Key = std::move(key),
          .Tab = first->Metadata.StoreTab,
          .Heading = {.Title = Localized(first->Metadata.StoreTitle),
                      .Subtitle = Localizer::Localize("shop_arena_offer_timer"),
                      .Tone = theme::Tone::Orange,
                      .TimeLeft = [first, clock] { return first->RemainingTime(*clock); }},
          .Create = [shop, offers = std::move(offers), chain = std::move(chain)] {
            return core::Task<ViewController::Pointer>::Completed(
                core::Make<ShopOffersViewController>(shop, offers, chain));
          }};
}

Offers OnSale(const ShopRef& shop, Offers offers) {
  std::erase_if(offers, [&](const auto& offer) { return !offer->CanPurchase(*shop->Hub->Services->Clock); });
  return offers;
}

ShopSectionPlans PlanTogether(const ShopRef& shop, Offers offers) {
  offers = OnSale(shop, std::move(offers));
  if (offers.empty()) return {};
  return {PlanOffers(shop, std::move(offers))};
}

// Offers that look alike, end together and have the same title share a section.
ShopSectionPlans PlanGroups(const ShopRef& shop, Offers offers) {
  const auto groupOf = [](const metagame::Offer& offer) {
    const metagame::OfferMetadata& metadata = offer.Metadata;
    return std::tuple(metadata.StoreTab, metadata.Customization.Asset.Bundle,
                      metadata.Customization.Asset.Name, offer.ExpirationTime, metadata.StoreTitle.Key);
  };
  std::vector<Offers> groups;
  for (const auto& offer : OnSale(shop, std::move(offers))) {
    if (!offer->Metadata.HasHook(metagame::HookType::Store)) continue;
    const auto found = std::ranges::find_if(
        groups, [&](const Offers& group) { return groupOf(*group[0]) == groupOf(*offer); });
    (found == groups.end() ? groups.emplace_back() : *found).push_back(offer);
  }
  ShopSectionPlans plans;
  for (Offers& group : groups) plans.push_back(PlanOffers(shop, std::move(group)));
  return plans;
}

const metagame::MetagamePlayerShopCache& CacheOf(const ShopRef& shop) {
  return *shop->Hub->Services->Caches->PlayerShopCache;
}

}  // namespace

ShopSectionPlans PlanSpecialOffers(const ShopRef& shop) {
  return PlanTogether(shop, CacheOf(shop).SpecialOffers());
}
ShopSectionPlans PlanArenaOffers(const ShopRef& shop) {
  return PlanTogether(shop, CacheOf(shop).ArenaOffers());
}
ShopSectionPlans PlanRemoteOffers(const ShopRef& shop) {
  return PlanGroups(shop, CacheOf(shop).RemoteOffers());
}
ShopSectionPlans PlanDynamicOffers(const ShopRef& shop) {
  return PlanGroups(shop, CacheOf(shop).DynamicRewardOffers());
}

// The next step of each chain. It leads to all of them.
ShopSectionPlans PlanRollingOffers(const ShopRef& shop) {
  const Services& services = shop->Hub->Services;
  const auto chains =
      services->Caches->RollingOfferCache->GetPrioritizedOffersByHook(metagame::HookType::Store);
  if (chains.empty() || !HasBundle(shop, RollingOfferAssetsFactory::kBundleName)) return {};
  const auto looks = core::Make<RollingOfferAssetsFactory>(services->AssetBundleLibrary);
  ShopSectionPlans plans;
  for (const auto& chain : chains) {
    const metagame::Offer* const milestone = chain->GetCurrentMilestone();
    if (!milestone) continue;
    const auto next = std::make_shared<metagame::Offer>(*milestone);
    const metagame::Asset& look = chain->Metadata.Customization.Asset;
    next->Metadata.Customization.Asset = looks->GetCustomizationFor(look, chain->PurchaseCount());
    if (const std::string title = looks->GetTheme(look).StoreTitleKey; !title.empty())
      next->Metadata.StoreTitle = {title, {}};
    plans.push_back(PlanOffers(shop, {next}, chain));
  }
  return plans;
}

}  // namespace ui
