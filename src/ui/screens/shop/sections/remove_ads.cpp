#include "configuration/runtime_configuration.h"
#include "liveops/api/rudara_ads.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/shop/sections/sections.h"

namespace ui {

static RegularView& CreateBanner() {
  RectTransform& rect = RectTransform::Create("ShopRemoveAdsBannerView", nullptr);
  rect.SetSize({ShopSection::Width, 200});
  Image& panel = theme::CreatePanel(rect, {}, Surface(theme::Tone::Violet.Fill(), 52).Shadow(0, 12));
  panel.takesTouches = false;
  panel.GetRect().Fill();
  theme::Pin(theme::CreateIcon(panel, "play"), {0, 0.5f}, {130, 0}, {84, 84});
  theme::Pin(theme::CreateIcon(panel, "blocked"), {0, 0.5f}, {130, 0}, {150, 150});
  theme::Lettering title = theme::Title(56).At(Align::Left);
  title.style.leastScale = 0.6f;
  theme::Pin(CreateLocalizedText(panel, "remove_ads_popup_title", title), {0, 1}, {610, -66}, {740, 76});
  theme::Pin(CreateLocalizedText(panel, "shop_remove_ads_banner",
                                 theme::Plain(core::Color::White, 36).At(Align::Left).Wrapped()),
             {0, 1}, {610, -140}, {740, 90});
  return rect.GetObject().Add<RegularView>();
}

// Only informs the player. Any purchase for money ends the ads.
class ShopRemoveAdsBannerViewController final : public ShopSectionViewController<RegularView> {
 public:
  ShopRemoveAdsBannerViewController() : ShopSectionViewController(CreateBanner()) {}
  void UpdateCells() override {}
};

ShopSectionPlans PlanRemoveAds(const ShopRef& shop) {
  const Services& services = shop->Hub->Services;
  if (!services->Configuration->RemoteConfiguration().InterstitialAds.ShowRemoveAdsBanner ||
      !services->Ads->HasForcedAdsEnabled())
    return {};
  return {{.Create = [] { return ShopSectionPlan::Made(core::Make<ShopRemoveAdsBannerViewController>()); }}};
}

}  // namespace ui
