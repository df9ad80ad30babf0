/*
 * Decides which sections the shop has and in what order. Refresh asks each row of the table for
 * its plans, lets Provide match them with the sections it already holds, sorts the result by the
 * remote configuration and hands the visible tab's share to the view. Sections whose place, key
 * and tab are unchanged survive a refresh with their screens. Loaded bundles and expired sections
 * don't refresh directly; they mark the tab as stale.
 */
#include "ui/screens/shop/shop_sections.h"

#include "assets/bundles/asset_bundle_library.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop.h"

namespace ui {

namespace {

using Place = ShopSections::Place;

struct SectionRow {
  Place At;
  ShopSectionPlans (*Plan)(const ShopRef& shop);
};
// The order matters: it decides between sections to which the configuration gives the same rank.
constexpr SectionRow kRows[] = {
    {Place::ForcedAdsDisclaimer, PlanRemoveAds},
    {Place::GemUpsell, PlanGemUpsell},
    {Place::PiggyBank, PlanPiggyBank},
    {Place::RollingOffers, PlanRollingOffers},
    {Place::SpecialOffers, PlanSpecialOffers},
    {Place::RemoteOffers, PlanRemoteOffers},
    {Place::ArenaOffers, PlanArenaOffers},
    {Place::Season, PlanSeason},
    {Place::Deals, PlanDeals},
    {Place::DynamicRewardOffers, PlanDynamicOffers},
    {Place::Bags, PlanBags},
    {Place::Consumables, PlanStrings},
    {Place::Boosters, PlanDrinks},
    {Place::Skins, PlanSkins},
    {Place::Gems, PlanGems},
    {Place::Coins, PlanCoins},
    {Place::MaxedCards, PlanMaxedCardTrade},
    {Place::StringsTrade, PlanStringTrade},
    {Place::Offerwall, PlanOfferwall},
};

// An error in one row doesn't affect the others.
ShopSectionPlans Ask(const SectionRow& row, const ShopRef& shop) {
  // A planner that throws yields no plans, so its sections are missing until a later refresh
  // succeeds.
  try {
    return row.Plan(shop);
  } catch (const std::exception& error) {
    logging::Error("The shop can't show {section}: {error}", {core::Name(row.At), error.what()});
    return {};
  }
}

}  // namespace

bool HasBundle(const ShopRef& shop, const std::string& name) {
  assets::IAssetBundleLibrary& library = *shop->Hub->Services->AssetBundleLibrary;
  if (!library.HasBundleDefinition(name)) return false;  // operators haven't published it
  if (!library.WillNeedLoad(name).NeedsLoad) return true;
  // Answers false for now and loads in the background. Success marks the shop as stale, and the
  // next refresh asks again and finds the bundle. A failed load triggers no refresh.
  const assets::BundleTask loading = library.LoadAssetBundle(name, assets::BundleLoadIntent::ByDemand);
  loading.Then(shop->Tab.Get(), [tab = shop->Tab](const assets::BundleTask& bundle) {
    if (bundle.HasSucceeded() && bundle.Get()) tab->RefreshSoon();
  });
  return false;
}

std::shared_ptr<ShopSection> ShopSections::Provide(Place place, ShopSectionPlan plan) {
  for (const Held& held : _sections) {
    // All three must match for a section to be reused, so plans of one place and tab need
    // different keys to get sections of their own.
    if (held.At != place || held.Section->Plan().Key != plan.Key || held.Section->Plan().Tab != plan.Tab)
      continue;
    held.Section->Update(std::move(plan));
    return held.Section;
  }
  const auto section = core::Make<ShopSection>(std::string(core::Name(place)), *_shop->Tab, std::move(plan));
  section->Ended.Add<&ShopViewController::RefreshSoon>(_shop->Tab.Get());
  return section;
}

void ShopSections::Refresh() {
  const auto& ordering = _shop->Hub->Services->Configuration->RemoteConfiguration().PlayerStoreOrdering;
  // Built separately, because Provide still searches `_sections` for reusable ones while this list
  // grows.
  std::vector<Held> sections;
  for (const SectionRow& row : kRows)
    for (ShopSectionPlan& plan : Ask(row, _shop))
      sections.push_back({row.At, Provide(row.At, std::move(plan))});
  // Lower ranks come first, and equal ranks keep the table's order. With Gems at 1 and both Deals
  // and Bags at 2, the result is Gems, Deals, Bags.
  std::ranges::stable_sort(sections, {},
                           [&](const Held& held) { return ordering.GetShopSectionOrder(held.At); });
  // After the swap the local list holds the old sections, which keeps them alive until this method
  // returns.
  std::swap(_sections, sections);
  Show(_shop->Tab->ShownTab());  // before sections that are no longer needed are destroyed
}

void ShopSections::Show(metagame::ShopTabType tab) {
  std::vector<core::Ref<ShopSection>> shown;
  for (const Held& held : _sections)
    if (held.Section->Plan().Tab == tab) shown.emplace_back(held.Section);
  _shop->Tab->TView().SetSections(std::move(shown));
}

void ShopSections::Dismiss() {
  for (const Held& held : _sections) held.Section->Dismiss();
}

const ShopSection* ShopSections::Find(Place place) const {
  // Searches all tabs, not just the visible one, and returns the first match in sorted order. The
  // list keeps ownership, so don't hold the pointer across a Refresh.
  const auto found = std::ranges::find(_sections, place, &Held::At);
  return found == _sections.end() ? nullptr : found->Section.get();
}

}  // namespace ui
