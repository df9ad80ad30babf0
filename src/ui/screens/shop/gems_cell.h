/*
 * Declares the record for a pack of gems and the cell that shows it. Create builds the widgets,
 * SetupCell fills them and keeps the record, and SetDisabled can then switch the cell without a
 * new record.
 */
#pragma once

#include "configuration/shop_settings.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace ui {

class CardDiscountView;
class PurchaseLoadingModal;

// Gems for money.
struct ShopGemsInfo {
  std::string cellId, Sku;
  LocalizedString cellTitle;
  int32_t HardCurrency = 0;
  std::shared_ptr<Sprite> cellImage;
  // Ready text that goes to the price button as it is, unlike the number of gems in the coins
  // record.
  std::string cellPrice;
  int32_t discountPercent = 0;
  bool cellIsBig = true, cellIsPromotional = false, cellIsEnough = false;  // enough for the planned purchase
  bool isBestValue = false, isDiscountEnabled = false;
  configuration::DiscountColorGroup discountGroup = configuration::DiscountColorGroup::BLUE;
};

class ShopGemsViewCell : public ShopCardsGridViewCell<ShopGemsInfo> {
 public:
  CLONEABLE(ShopGemsViewCell)
  static ShopGemsViewCell& Create(theme::Parent parent) {
    return CreateCell<ShopGemsViewCell>(parent, "ShopGemsViewCell", theme::Tone::Common);
  }

  void SetupCell(ShopGemsInfo info, bool disabled) override;
  void SetDisabled(bool disabled) override;  // while a purchase runs

 protected:
  void Build(const theme::GoodsFrame& goods) override;
  void OnCloned(const core::Copies& copies) override;

 private:
  core::Ref<CardDiscountView> _discountView;
  // Both lie in the same place, so SetupCell shows at most one of them.
  core::Ref<Image> _specialOffer, _enoughGems;
  core::Ref<PurchaseLoadingModal> _loading;
};

}  // namespace ui
