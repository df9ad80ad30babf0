/*
 * Plans the shop's sections for timed offers: special, arena, remote, dynamic and rolling ones.
 * Special and arena offers each share one section, remote and dynamic ones are grouped by look,
 * end and title, and each rolling offer gets its own. These paths meet in PlanOffers, which takes
 * a function that finds the offers instead of a fixed list. The section's controller receives that
 * function and can thus ask for the current offers later.
 */
#include "assets/bundles/asset_bundle_library.h"
#include "assets/factories/offer_texts.h"
#include "configuration/runtime_configuration.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/rolling_offer.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/offers/offer_assets.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/rolling_offer_assets.h"
#include "ui/screens/shop/offers_view.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop.h"

namespace ui {

namespace {

using Offers = ShopOffersViewController::Offers;

const metagame::MetagamePlayerShopCache& CacheOf(const ShopRef& shop) {
  return *shop->Hub->Services->Caches->PlayerShopCache;
}

// Returns the game's own look if operators have chosen none, or while it isn't downloaded yet.
OfferAssets::StoreCustomization LookOf(const ShopRef& shop, const metagame::Asset& asset) {
  const Services& services = shop->Hub->Services;
  // The checks run from left to right, so a bundle is asked for only if the asset names one and
  // the library has a definition for it.
  const bool isThere = !asset.Empty() && services->AssetBundleLibrary->HasBundleDefinition(asset.Bundle) &&
                       HasBundle(shop, asset.Bundle);
  // An empty asset stands for the game's own look. If even that yields nothing, a default
  // OfferAssets supplies the values.
  const auto look = LoadOfferAssets(services, isThere ? asset : metagame::Asset())->AssetOrDefault();
  return (look ? *look : OfferAssets()).StoreSectionCustomization;
}

// The first offer determines the section's name, its look and the time left.
ShopSectionPlan PlanOffers(const ShopRef& shop, std::string key, std::function<Offers()> find,
                           std::string chainId = {}) {
  // The function must find at least one offer at this point, because at(0) throws on an empty
  // list. The callers therefore check for offers, or for a current milestone, before they plan.
  const auto first = find().at(0);
  const OfferAssets::StoreCustomization look = LookOf(shop, first->Metadata.Customization.Asset);
  const bool isRevamped = shop->Hub->Services->Configuration->RemoteConfiguration().EnableOffersRevamp;
  // The countdown keeps the first offer alive and measures that one, even if a later search finds
  // others. The background is filled in only while the revamp is enabled.
  return {
      .Key = std::move(key),
      .Heading = {.Title = Localized(first->Metadata.StoreTitle),
                  .Subtitle = Localizer::Localize("shop_arena_offer_timer"),
                  .Picture = look.TitleImage,
                  .Background = isRevamped ? look.RevampBackgroundImage : "",
                  .Tone = {.light = look.TitleBackground.Evaluate(0),
                           .dark = look.TitleBackground.Evaluate(1)},
                  .Ink = look.TitleColor,
                  .SubtitleInk = look.SubtitleColor,
                  .TimeLeft = [first,
                               clock = shop->Hub->Services->Clock] { return first->RemainingTime(*clock); }},
      .Create = [shop, find = std::move(find), chainId = std::move(chainId)] {
        // The function and the chain's id are passed as copies, so the plan can create its
        // controller more than once.
        return ShopSectionPlan::Made(core::Make<ShopOffersViewController>(shop, find, chainId));
      }};
}

// The key consists of the offers' ids, so that other offers get a section of their own.
ShopSectionPlan PlanOffers(const ShopRef& shop, const Offers& offers) {
  std::vector<std::string> ids;
  std::string key;
  // One step stores the id and extends the key: the ids "a" and "b" give "a/b/". The order of the
  // offers is part of the key.
  for (const auto& offer : offers) key += ids.emplace_back(offer->Id) + "/";
  // Only the ids are kept, so each call returns the offers as the cache has them then. Offers that
  // have disappeared are left out, and the result can become empty.
  return PlanOffers(shop, std::move(key), [shop, ids = std::move(ids)] {
    Offers found;
    for (const std::string& id : ids)
      if (auto offer = CacheOf(shop).FindOffer(id)) found.push_back(std::move(offer));
    return found;
  });
}

// Takes the list by value and filters that copy, so the caller's list changes only if it was moved
// in.
Offers OnSale(const ShopRef& shop, Offers offers) {
  std::erase_if(offers, [&](const auto& offer) { return !offer->CanPurchase(*shop->Hub->Services->Clock); });
  return offers;
}

ShopSectionPlans PlanTogether(const ShopRef& shop, Offers offers) {
  offers = OnSale(shop, std::move(offers));
  if (offers.empty()) return {};
  return {PlanOffers(shop, offers)};
}

// Offers with the same look, end and title share a section, in the shop's tab that they name.
ShopSectionPlans PlanGroups(const ShopRef& shop, Offers offers) {
  // Two offers with the same look and title that end an hour apart differ in this tuple and get
  // separate sections. The tab is part of it, so a section never mixes tabs.
  const auto sectionOf = [](const metagame::Offer& offer) {
    const metagame::OfferMetadata& metadata = offer.Metadata;
    return std::tuple(metadata.StoreTab, metadata.Customization.Asset.Bundle,
                      metadata.Customization.Asset.Name, offer.ExpirationTime, metadata.StoreTitle.Key);
  };
  // Offers that can't be bought or aren't meant for the shop are removed before grouping, so they
  // affect neither a group's key nor its heading.
  offers = OnSale(shop, std::move(offers));
  std::erase_if(offers,
                [](const auto& offer) { return !offer->Metadata.HasHook(metagame::HookType::Store); });
  ShopSectionPlans plans;
  // The first offer can name the tab for its group, since the comparison requires equal tabs.
  for (const Offers& group : assets::GroupOffers(
           std::span<const Offers::value_type>(offers),
           [&](const auto&first, const auto&other) { return sectionOf(*first) == sectionOf(*other); }))
    plans.emplace_back(PlanOffers(shop, group)).Tab = group.front()->Metadata.StoreTab;
  return plans;
}

// Returns the next step of a rolling offer, with the look and title for the shop.
Offers NextStep(const ShopRef& shop, const std::string& chainId) {
  const Services& services = shop->Hub->Services;
  const auto chain = services->Caches->RollingOfferCache->Find(chainId);
  const metagame::Offer* const milestone = chain ? chain->GetCurrentMilestone() : nullptr;
  // An unknown chain and one without a current milestone both give an empty list.
  if (!milestone) return {};
  const auto looks = core::Make<RollingOfferAssetsFactory>(services->AssetBundleLibrary);
  // The milestone is copied because its look and title are replaced below. The offer in the cache
  // must keep its own.
  const auto next = std::make_shared<metagame::Offer>(*milestone);
  const metagame::Asset& look = chain->Metadata.Customization.Asset;
  // The look is chosen with the number of purchases, so it can change from step to step.
  next->Metadata.Customization.Asset = looks->GetCustomizationFor(look, chain->PurchaseCount());
  // Without a title in the theme, the milestone's own title stays.
  if (const std::string title = looks->GetTheme(look).StoreTitleKey; !title.empty())
    next->Metadata.StoreTitle = {title, {}};
  return {next};
}

// Returns whether the art is available. If not, downloads it and then refreshes the shop.
bool HasArtOf(const ShopRef& shop, const std::vector<std::shared_ptr<metagame::RollingOffer>>& chains) {
  const auto looks = core::Make<RollingOfferAssetsFactory>(shop->Hub->Services->AssetBundleLibrary);
  if (looks->IsBundleDownloaded()) return true;
  std::string ids;
  // The ids are joined with commas, such as "a,b", for the error report. They are collected now so
  // that the callback needs no access to the chains.
  for (const auto& chain : chains) ids += (ids.empty() ? "" : ",") + chain->Id;
  // The callback holds the factory, which keeps it alive during the download and lets the callback
  // read the reason for a failure. After success the refresh plans the sections again, and then
  // the check above finds the bundle. A cancelled download isn't logged as an error.
  looks->LoadBundleAsync().Then(
      shop->Tab.Get(), [looks, ids, tab = shop->Tab](const core::Task<bool>& loaded) {
        using enum assets::RemoteBundleLoadFailure;
        if (loaded.Get()) return tab->RefreshSoon();
        if (looks->Failure() == DownloadCancelled) return;
        platform::ObservabilityToolsWrapper::LogError(
            looks->Failure() == DownloadFailed
                ? "Rolling offer asset bundle download failed for the store sections"
                : "Rolling offer asset bundle failed to load for the store sections",
            {{"rolling-offer-instance-id", ids}});
      });
  // The rolling offers are left out of this plan, and the rest of the shop needn't wait for the
  // download.
  return false;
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

// Plans one section for each rolling offer. The section shows the next step and leads to all of them.
ShopSectionPlans PlanRollingOffers(const ShopRef& shop) {
  const auto chains =
      shop->Hub->Services->Caches->RollingOfferCache->GetPrioritizedOffersByHook(metagame::HookType::Store);
  // The test for an empty list comes first, so no art is downloaded when there is nothing to show.
  if (chains.empty() || !HasArtOf(shop, chains)) return {};
  ShopSectionPlans plans;
  // The chain's id serves as the key, so the section keeps its key when the player reaches the
  // next step. Chains without a current milestone are skipped, as PlanOffers needs an offer to
  // start with.
  for (const auto& chain : chains)
    if (chain->GetCurrentMilestone())
      plans.push_back(PlanOffers(
          shop, chain->Id, [shop, id = chain->Id] { return NextStep(shop, id); }, chain->Id));
  return plans;
}

}  // namespace ui
