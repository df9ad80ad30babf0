/*
 * Declares the record for a pack of coins and the cell that shows it. Create builds the widgets,
 * and SetupCell then fills them and stores the record, which the base class passes to the click
 * callback.
 */
#pragma once

#include "configuration/shop_settings.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace ui {

class CardDiscountView;

// Coins for gems.
struct ShopCoinsInfo {
  std::string cellId;
  LocalizedString cellTitle;
  int32_t cellReward = 0;  // coins
  std::shared_ptr<Sprite> cellImage;
  int32_t cellPrice = 0;  // gems
  int32_t discountPercent = 0;
  bool isBestValue = false, isDiscountEnabled = false;
  configuration::DiscountColorGroup discountColorGroup = configuration::DiscountColorGroup::BLUE;
};

class ShopCoinsViewCell : public ShopCardsGridViewCell<ShopCoinsInfo> {
 public:
  CLONEABLE(ShopCoinsViewCell)
  static ShopCoinsViewCell& Create(theme::Parent parent) {
    return CreateCell<ShopCoinsViewCell>(parent, "ShopCoinsViewCell", theme::Tone::Common);
  }

  void SetupCell(ShopCoinsInfo info, bool disabled) override;

 protected:
  void Build(const theme::GoodsFrame& goods) override;
  void OnCloned(const core::Copies& copies) override;

 private:
  // Set in Build; a copied cell needs it redirected in OnCloned, or it would keep pointing at the
  // original's view.
  core::Ref<CardDiscountView> _discountView;
};

}  // namespace ui
