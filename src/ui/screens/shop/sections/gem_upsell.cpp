/*
 * Plans and shows a single large card that sells gems for real money until a time limit ends.
 * PlanGemUpsell decides whether the section exists, and its plan creates the controller, which
 * fills the view from the shop's stock. Taps travel from the view's buttons through its Clicked
 * event to the controller's Buy, unless a payment is shown as loading. The controller doesn't
 * store the upsell but reads it from the stock when it needs it.
 */
#include "assets/factories/feature_assets.h"
#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/screens/offers/offer_view.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/sections/sections.h"
#include "ui/screens/shop/shop_purchases.h"

namespace ui {

namespace {

using metagame::PurchasePackData;

// The view's size and the planned height of the section both use this value and have to agree.
constexpr float kUpsellHeight = 400;

// Gems at a reduced price for a limited time.
class ShopGemUpsellView : public RegularView {
 public:
  // Builds the card with empty texts and no picture. Setup must run before it has anything to
  // show, and the controller's constructor sees to that.
  static ShopGemUpsellView& Create() {
    RectTransform& rect = RectTransform::Create("ShopGemUpsellView", nullptr);
    rect.SetSize({ShopSection::Width, kUpsellHeight});
    auto& view = rect.GetObject().Add<ShopGemUpsellView>();
    Image& border = theme::CreatePanel(rect, {}, Surface(theme::Tone::Gold.Fill(), 52).Shadow(0, 12));
    border.GetRect().Fill();
    // The border carries a button, so a tap on the card counts as well as one on the buy button.
    // Both end in OnClick.
    border.GetObject().Add<AnimatedButton>().Clicked.Add<&ShopGemUpsellView::OnClick>(&view);
    Image& panel = theme::CreatePanel(border, {}, Surface({theme::Rgb(0x3B57E0), theme::Rgb(0x1A1F78)}, 46));
    // The panel covers nearly the whole border and would otherwise keep touches from the button
    // there.
    panel.takesTouches = false;
    panel.GetRect().Fill(8, 8, 8, 8);
    panel.GetObject().Add<RectMask>();
    theme::Pin(theme::CreateIcon(panel, "glow"), {0, 0.5f}, {230, 0}, {480, 480});
    view._image = &theme::Pin(theme::CreateIcon(panel, ""), {0, 0.5f}, {230, 0}, {320, 320});

    theme::Lettering title = theme::Title(60).At(Align::Left);
    title.style.leastScale = 0.5f;
    view._title = &theme::Pin(theme::CreateText(panel, "", title), {0, 1}, {620, -84}, {340, 76});
    view._reward = &theme::Pin(theme::CreateText(panel, "", theme::Number(92).At(Align::Left)), {0, 1},
                               {620, -176}, {340, 104});
    // The button, the value badge and the loading modal are children of the border, not of the
    // panel, so the panel's mask doesn't clip them.
    view._buy = &theme::Pin(BuyButtonView::Create(border), {1, 0}, {-242, 96}, {390, 112});
    view._buy->Clicked.Add<&ShopGemUpsellView::OnClick>(&view);
    view._value = &theme::Pin(OfferValueView::Create(border, 1), {1, 1}, {-84, -56}, {190, 190});
    view._loading = &PurchaseLoadingModal::Create(border);
    return view;
  }

  core::Event<> Clicked;

  void Setup(const Services& services, const PurchasePackData& pack) {
    const int32_t gems = pack.Reward.HardCurrency;
    const metagame::ShopStock& stock = services->Caches->PlayerShopCache->Stock();
    // The price can be empty, and the button then shows the word for "get" in its place.
    const std::string price = PriceOf(services, pack.BuyInfo);
    Localizer::ApplyLocalization(_title.Get(), ToUpper(Localizer::Localize(pack.NameKey)));
    _reward->SetText(std::to_string(gems));
    const auto picture = services->FeatureAssets->GetShopCellSprite(pack.Id);
    _image->sprite = picture ? picture : assets::FeatureAssets::GetGemsSprite(gems);
    _buy->SetupBuyInfo(pack.BuyInfo, price.empty() ? Localizer::Localize("get").Text : price);
    // The percentage becomes a factor: 50 percent free gives 1 + 50 / 100 = 1.5. The cast comes
    // before the division, as whole numbers would turn 50 / 100 into 0.
    _value->SetDiscount(configuration::DiscountType::Free,
                        1 + float(stock.GetGemsFreeDiscountPercent(gems, pack.BuyInfo.Sku)) / 100);
  }
  void SetLoading(bool isLoading) { _loading->SetActive(isLoading); }

 private:
  void OnClick() {
    // Both buttons pass through here, so one check stops a second tap while a purchase is loading.
    if (!_loading->IsLoadingBeingShown()) Clicked();
  }

  core::Ref<Image> _image;
  core::Ref<Text> _title, _reward;
  core::Ref<BuyButtonView> _buy;
  core::Ref<OfferValueView> _value;
  core::Ref<PurchaseLoadingModal> _loading;
};

class ShopGemUpsellViewController : public ShopSectionViewController<ShopGemUpsellView> {
 public:
  explicit ShopGemUpsellViewController(const ShopRef& shop)
      : ShopSectionViewController(ShopGemUpsellView::Create()), _shop(shop) {
    TView().Clicked.Add<&ShopGemUpsellViewController::Buy>(this);
    UpdateCells();
  }
  void UpdateCells() override {
    // If the upsell has left the stock, the card keeps its last content. The loading state is
    // updated in either case.
    if (const auto upsell = Upsell()) TView().Setup(_shop->Hub->Services, *upsell->Pack);
    TView().SetLoading(ShopPurchases::IsPaying());
  }

 private:
  std::shared_ptr<const metagame::GemUpsellData> Upsell() const {
    return _shop->Hub->Services->Caches->PlayerShopCache->Stock().GemUpsell;
  }
  void Buy() {
    // The upsell is read again at the time of the tap, so a tap after it has gone does nothing.
    // The local pointer keeps the data alive during the call.
    const auto upsell = Upsell();
    if (!upsell) return;
    // The tap brings no position with it, so the card's own position is passed on, without its
    // depth.
    const core::Vector3 place = TView().GetTransform().Position();
    _shop->Purchases->BuyGems(upsell->Pack, metagame::ProductKind::GemUpsell, {place.x, place.y});
  }

  const ShopRef _shop;
};

}  // namespace

ShopSectionPlans PlanGemUpsell(const ShopRef& shop) {
  const Services& services = shop->Hub->Services;
  const auto upsell = services->Caches->PlayerShopCache->Stock().GemUpsell;
  const auto clock = services->Clock;
  // The null check has to come first because the next condition uses the upsell. An upsell with no
  // time left gets no section.
  if (!upsell || upsell->TimeLeft(*clock) == 0 || !HasBundle(shop, "gemupsellassetbundle")) return {};
  // The countdown holds on to the upsell found during planning, while the controller shows the one
  // that is in stock at the moment.
  return {
      {.Heading = {.Title = Localizer::Localize("shop_gem_upsell_header_title"),
                   .Subtitle = Localizer::Localize("shop_arena_offer_timer"),
                   .Tone = theme::Tone::Orange,
                   .TimeLeft = [upsell, clock] { return upsell->TimeLeft(*clock); }},
       .Height = kUpsellHeight,
       .Create = [shop] { return ShopSectionPlan::Made(core::Make<ShopGemUpsellViewController>(shop)); }}};
}

}  // namespace ui
