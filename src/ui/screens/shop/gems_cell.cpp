/*
 * Shows a pack of gems sold for money. SetupCell can run again on the same cell, so the marks, the
 * discount and the scale are set either way for each record. While the cell is disabled, the price
 * button is off and a loading modal is shown; the base SetupCell applies this too, through the
 * virtual SetDisabled.
 */
#include "ui/screens/shop/gems_cell.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "ui/cards/card_widgets.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/purchase_loading_modal.h"

namespace ui {

static Image& CreateMark(theme::Parent cell, std::string_view key, const theme::Tone& tone) {
  // Both marks get this same place, so no more than one may be visible; they stay hidden until
  // SetupCell decides.
  Image& mark = theme::Pin(theme::CreatePill(cell, Localizer::Localize(key).Text, tone), {0.5f, 0}, {0, 196},
                           {210, 52});
  mark.GetObject().SetActive(false);
  return mark;
}

void ShopGemsViewCell::Build(const theme::GoodsFrame& goods) {
  ShopCardsGridViewCell::Build(goods);
  DressAsCurrency(goods);
  _discountView = &CardDiscountView::Create(*this);
  _specialOffer = &CreateMark(*this, "gems_special_offer_mark", theme::Tone::Gold);
  _enoughGems = &CreateMark(*this, "gems_enough_mark", theme::Tone::Green);
  _loading = &PurchaseLoadingModal::Create(*this);
}

void ShopGemsViewCell::OnCloned(const core::Copies& copies) {
  ShopCardsGridViewCell::OnCloned(copies);
  copies.Follow(_discountView);
  copies.Follow(_specialOffer);
  copies.Follow(_enoughGems);
  copies.Follow(_loading);
}

void ShopGemsViewCell::SetDisabled(bool disabled) {
  ShopCardsGridViewCell::SetDisabled(disabled);
  _loading->SetActive(disabled);
}

void ShopGemsViewCell::SetupCell(ShopGemsInfo info, bool disabled) {
  Picture().sprite = info.cellImage;
  Name().SetText(core::FormatNumber(info.HardCurrency, "N0"));
  Price().SetupBuyInfo({.Sku = info.Sku}, info.cellPrice);
  GetObject().Get<Image>()->surface = theme::CardSurface(info.cellIsPromotional ? theme::Tone::Gold : Light);
  // Gives way to a discount and to the mark for enough gems, which would otherwise lie in the same
  // spot.
  _specialOffer->GetObject().SetActive(info.cellIsPromotional && !info.isDiscountEnabled &&
                                       !info.cellIsEnough);
  _enoughGems->GetObject().SetActive(info.cellIsEnough);
  const float scale = info.cellIsBig ? 1 : 0.9f;
  GetTransform().SetLocalScale({scale, scale, 1});
  if (info.isDiscountEnabled)
    _discountView->SetupDiscount(info.discountPercent, info.isBestValue, int32_t(info.discountGroup));
  else
    _discountView->DisableAll();
  // Moves the record away, so the reads above must come first.
  ShopCardsGridViewCell::SetupCell(std::move(info), disabled);
}

}  // namespace ui
