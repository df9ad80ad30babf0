/*
 * Builds and drives the popup that confirms a purchase of coins for gems. A press on the buy
 * button travels through the view's BuyClicked to the controller's event of the same name, where
 * outside code can listen; nothing here makes the purchase or closes the popup. The picture,
 * amount and button come from AmountForSale, which takes any popup and event.
 */
#include "ui/screens/shop/confirm_buy_currency.h"

#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/shop/buy_button.h"
#include "ui/screens/shop/coins_cell.h"

namespace ui {

AmountForSale AmountForSale::AddTo(PopupView& popup, core::Event<>& clicked) {
  Image& panel = theme::CreatePanel(popup.Panel(), {560, 360}, theme::CardSurface(theme::Tone::Common));
  // The glow is 420 high and centred 216 above the bottom of a panel 360 high, so it would stick
  // out by 66 at the top without this mask.
  panel.GetObject().Add<RectMask>();
  theme::Pin(theme::CreateIcon(panel, "glow"), {0.5f, 0.6f}, {}, {420, 420});
  AmountForSale sale;
  sale.Picture = &theme::Pin(theme::CreateIcon(panel, "coin_pile"), {0.5f, 0.6f}, {}, {250, 250});
  sale.Amount = &theme::CreateText(panel, "", theme::Number(76));
  sale.Amount->GetRect().SetAnchors({0, 0}, {1, 0});
  sale.Amount->GetRect().SetOffsets({12, 8}, {-12, 108});
  sale.Buy = &BuyButtonView::Create(popup.Panel());
  // The handler keeps a reference to the caller's event, so that event must live as long as the
  // connection, which the popup owns. BuyClicked meets this as a member of the popup itself.
  popup.Own(sale.Buy->Clicked.Add([&clicked] { clicked(); }));
  return sale;
}

void AmountForSale::Setup(int32_t amount, int32_t gems) const {
  Amount->SetText(core::FormatNumber(amount, "N0"));
  Buy->SetupBuyInfo(BuyButtonView::CurrencyType::Hard, gems);
}

ShopConfirmBuyCurrencyView& ShopConfirmBuyCurrencyView::Create() {
  auto& view =
      PopupView::Create<ShopConfirmBuyCurrencyView>("ShopConfirmBuyCurrencyView", "shop_section_coins_title");
  view._pack = AmountForSale::AddTo(view, view.BuyClicked);
  return view;
}

void ShopConfirmBuyCurrencyView::Setup(const ShopCoinsInfo& pack) {
  SetTitle(pack.cellTitle);
  _pack.Picture->sprite = pack.cellImage;
  _pack.Setup(pack.cellReward, pack.cellPrice);
}

ShopConfirmBuyCurrencyViewController::ShopConfirmBuyCurrencyViewController(
    const ShopCoinsInfo& pack, std::shared_ptr<IWalletViewController> wallet)
    : PopupViewController(ShopConfirmBuyCurrencyView::Create()), _wallet(std::move(wallet)) {
  TView().Setup(pack);
  TView().BuyClicked.Add<&ShopConfirmBuyCurrencyViewController::BuyClicked>(this);
}

void ShopConfirmBuyCurrencyViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
}

std::shared_ptr<ShopConfirmBuyCurrencyViewController> CreateShopBuyCoinsController(
    const ShopCoinsInfo& pack, std::shared_ptr<IWalletViewController> wallet) {
  return core::Make<ShopConfirmBuyCurrencyViewController>(pack, std::move(wallet));
}

}  // namespace ui
