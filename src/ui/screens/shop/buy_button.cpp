/*
 * Turns a price into a button's icon, caption and colour. The setup methods all go through Show,
 * which resets the button for the new price; SetupDeal and SetupIapBuyInfo then replace the
 * caption. Refresh alone decides whether the button can be clicked, from the enabled flag and the
 * wait for a store price. That price arrives later in AwaitPrice, which uses the count of setups
 * to tell whether it is still wanted.
 */
#include "ui/screens/shop/buy_button.h"

#include "assets/factories/offer_texts.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using theme::ButtonStyle;

namespace {

// A null icon means that the price isn't a plain number: Show then writes the store's price or
// "free".
struct Face {
  const ButtonStyle* style;
  const char* icon;
};
constexpr Face FaceOf(metagame::BuyInfo::CurrencyType type) {
  using enum metagame::BuyInfo::CurrencyType;
  switch (type) {
    case Soft: return {&ButtonStyle::Blue, "coin"};
    case Hard: return {&ButtonStyle::Blue, "gem"};
    case Iap: return {&ButtonStyle::Orange, nullptr};
    case Token: return {&ButtonStyle::Violet, "token"};
    default: return {&ButtonStyle::Green, nullptr};
  }
}

}  // namespace

BuyButtonView& BuyButtonView::Complete(BuyButtonView& button, float iconSize) {
  button.GetObject().name = "Buy";
  button.GetObject().Add<Row>(StackStyle{.spacing = 8, .padding = Padding::Sides(20, 8)});
  button._icon = &theme::CreateIcon(button, "gem", iconSize);
  // The icon is created after the caption, so it has to be moved to stand left of it in the row.
  button._icon->GetTransform().SetAsFirst();
  button.SetupBuyInfo(CurrencyType::None, 0);
  return button;
}

BuyButtonView& BuyButtonView::Create(theme::Parent parent) {
  BuyButtonView& button = Complete(theme::CreateButton<BuyButtonView>(parent, ""), 76);
  theme::RectOf(button).SetHints({.least = {426, theme::ButtonHeight}});  // the same width for every price
  return button;
}

BuyButtonView& BuyButtonView::CreateOnGoods(theme::Parent goods) {
  return Complete(theme::CreatePriceButton<BuyButtonView>(goods, "", ButtonStyle::Blue), 50);
}

// The copy must refer to its own icon, or setting it up would change the original's.
void BuyButtonView::OnCloned(const core::Copies& copies) {
  AnimatedButton::OnCloned(copies);
  copies.Follow(_icon);
}

void BuyButtonView::SetupBuyInfo(const metagame::BuyInfo& buyInfo, std::string_view iapPrice,
                                 std::shared_ptr<Sprite> tokenAsset) {
  const CurrencyType type = buyInfo.Currency();
  // Iap and None also end up with the token cost, but Show uses the cost only for types with an
  // icon.
  const int32_t cost = type == CurrencyType::Hard   ? buyInfo.HardCurrency
                       : type == CurrencyType::Soft ? buyInfo.SoftCurrency
                                                    : buyInfo.TokenCurrency.Cost;
  Show(type, cost, iapPrice, std::move(tokenAsset));
}

void BuyButtonView::Show(CurrencyType type, int32_t cost, std::string_view iapPrice,
                         std::shared_ptr<Sprite> tokenAsset) {
  // Makes any store price still on its way outdated. The wait is cleared as well, so that the
  // abandoned price can't keep the new setup locked.
  ++_shown;
  _type = type;
  _awaitsPrice = false;
  const char* icon = FaceOf(type).icon;
  _icon->GetObject().SetActive(icon != nullptr);
  if (icon) _icon->sprite = tokenAsset ? std::move(tokenAsset) : Sprites::Find(icon);
  if (icon)
    ShowText(LocalizedString(core::FormatNumber(cost, "N0")));
  else if (type == CurrencyType::Iap)
    ShowText(LocalizedString(iapPrice));
  else
    ShowText(Localizer::Localize("buy_free_label"));
  Refresh();
}

void BuyButtonView::SetupDeal(int32_t gems, int32_t quantity) {
  SetupBuyInfo(CurrencyType::Hard, gems);
  if (quantity == 0) return;
  // The formatted text already contains a gem icon. The type stays Hard, so the button keeps its
  // blue style.
  _icon->GetObject().SetActive(false);
  ShowText(Localizer::Localize("daily_packs_quantity_price",
                               {quantity, assets::OfferTexts::FormatPriceWithGemIcon(gems)}));
}

// The order matters: SetupBuyInfo clears the waiting flag and raises the count, so the flag is set
// and AwaitPrice started only after it.
void BuyButtonView::SetupIapBuyInfo(core::Task<std::string> iapPrice) {
  SetupBuyInfo(CurrencyType::Iap, 0);
  _awaitsPrice = true;
  ShowText(Localizer::Localize("loading_label"));
  Refresh();
  AwaitPrice(std::move(iapPrice)).Forget();
}

core::Task<> BuyButtonView::AwaitPrice(core::Task<std::string> price) {
  // Read before waiting. If the count is 5 here and another setup raises it to 6, this price is
  // dropped.
  const int32_t shown = _shown;
  const std::string text = co_await std::move(price);
  if (shown != _shown) co_return;  // the button has been set up for something else meanwhile
  _awaitsPrice = false;
  ShowText(LocalizedString(text));
  Refresh();
}

void BuyButtonView::ShowText(const LocalizedString& text) {
  Localizer::ApplyLocalization(&theme::CaptionOf(*this), text);
}

// The style lasts until the next Refresh, so call ToggleBuyButton before this, not after.
void BuyButtonView::ShowWords(const LocalizedString& words, const ButtonStyle& style) {
  _icon->GetObject().SetActive(false);
  ShowText(words);
  theme::Dress(*this, style);
}

void BuyButtonView::ToggleBuyButton(bool enable) {
  _isEnabled = enable;
  Refresh();
}

void BuyButtonView::Refresh() {
  // Enabling the button during the wait has no visible effect until the price is there.
  const bool canBuy = _isEnabled && !_awaitsPrice;
  SetInteractable(canBuy);
  theme::Dress(*this, canBuy ? *FaceOf(_type).style : ButtonStyle::Grey);
}

}  // namespace ui
