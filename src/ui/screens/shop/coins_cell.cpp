/*
 * Fills a shop cell that sells coins for gems: the reward becomes the large text, the gem price
 * goes to the buy button, and the discount is shown or hidden with each record.
 */
#include "ui/screens/shop/coins_cell.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "ui/cards/card_widgets.h"

namespace ui {

void ShopCoinsViewCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  DressAsCurrency(goods);
  _discountView = &CardDiscountView::Create(*this);
}

void ShopCoinsViewCell::OnCloned(const core::Copies& copies) {
  ShopCardsGridViewCell::OnCloned(copies);
  copies.Follow(_discountView);
}

void ShopCoinsViewCell::SetupCell(ShopCoinsInfo info, bool disabled) {
  Picture().sprite = info.cellImage;
  Name().SetText(core::FormatNumber(info.cellReward, "N0"));
  Price().SetupBuyInfo(BuyButtonView::CurrencyType::Hard, info.cellPrice);
  if (info.isDiscountEnabled)
    _discountView->SetupDiscount(info.discountPercent, info.isBestValue, int32_t(info.discountColorGroup));
  else
    _discountView->DisableAll();
  // Comes last because it moves the record away, while the lines above still read it.
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
}

}  // namespace ui
