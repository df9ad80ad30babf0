#include "metagame/shop/piggy_bank.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/piggy_bank_popups.h"
#include "ui/screens/offers/piggy_bank_popup.h"
#include "ui/screens/offers/piggy_bank_shop.h"
#include "ui/screens/shop/sections/sections.h"

namespace ui {

static std::shared_ptr<PiggyBankShopViewController> Create(const HubRef& hub) {
  const auto panel = CreatePiggyBankShopViewController(hub->Services);
  PiggyBankShopView& view = panel->TView();
  view.Own(panel->OnPanelClick.Add([hub] { ShowPiggyBankOffer(*hub, ShopContext::Location, {}); }));
  view.Own(panel->OnInfoClicked.Add(
      [hub] { hub->Hub->PresentViewController(CreatePiggyBankTutorialPopupViewController()); }));
  view.Own(panel->OnBuyClicked.Add([hub, panel = core::Ref<PiggyBankShopViewController>(panel)] {
    BuyPiggyBank(hub, ShopContext::Location, panel->GetCurrencySpawnPoint()).Forget();
  }));
  return panel;
}

ShopSectionPlans PlanPiggyBank(const ShopRef& shop) {
  const HubRef& hub = shop->Hub;
  const auto bank = hub->Services->Caches->PiggyBankCache;
  if (!bank->ShouldDisplayPiggyBank()) return {};
  const core::Gradient color = PiggyBankAssets::Load(hub->Services)->ShopSectionTitleBackgroundColor;
  ShopHeading heading{.Title = Localizer::Localize("bag_piggy_bank_name"),
                      .Tone = {.light = color.Evaluate(0), .dark = color.Evaluate(1)}};
  if (bank->IsFull()) {
    heading.Subtitle = Localizer::Localize("shop_arena_offer_timer");
    heading.TimeLeft = [bank] { return bank->GetRemainingTimeToExpire(); };
  } else {
    heading.Subtitle = Localizer::Localize("piggy_bank_short_description");
  }
  const metagame::MetagamePiggyBankCache::Bank& current = bank->Current();
  return {{.Key = std::to_string(current.Level) + "/" + std::to_string(current.Score),
           .Heading = std::move(heading),
           .Height = PiggyBankShopView::Size.y,
           .Create = [hub] { return ShopSectionPlan::Made(Create(hub)); }}};
}

}  // namespace ui
