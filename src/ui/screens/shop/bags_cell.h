/*
 * Declares the shop cell for bags, which adds a picture set by callback to the common grid cell.
 */
#pragma once

#include "ui/screens/rewards/bag_content.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace ui {

// Bags for gems.
class ShopBagsViewCell : public ShopCardsGridViewCell<ShopBagsInfo> {
 public:
  static ShopBagsViewCell& Create(theme::Parent parent) {
    // The tone is provisional: SetupCell replaces it.
    return CreateCell<ShopBagsViewCell>(parent, "ShopBagsViewCell", theme::Tone::Common);
  }

  void SetupCell(ShopBagsInfo info, bool disabled) override;

 private:
  core::Connection _loading;
};

}  // namespace ui
