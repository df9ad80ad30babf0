#pragma once

#include "ui/cards/item_attribute_data.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace metagame {
struct TourConfig;
}

namespace ui {

// A string or a drink, and how many of them the player has. A popup shows the packs in which it is sold.
struct ShopConsumableGoods {
  std::string ItemId;
  LocalizedString Title;
  assets::SpritePromise Sprite;
  int32_t Quantity = 0;
  bool IsUnlimited = false;
  const metagame::TourConfig* UnlockTour = nullptr;  // null: it can be bought now
  ItemAttributes Skills;                             // beside the picture
};

class ShopConsumableGoodsCell : public ShopCardsGridViewCell<ShopConsumableGoods> {
 public:
  static ShopConsumableGoodsCell& Create(theme::Parent parent) {
    return CreateCell<ShopConsumableGoodsCell>(parent, "ShopConsumableGoodsCell", theme::Tone::Common);
  }

  void SetupCell(ShopConsumableGoods info, bool disabled) override;

 protected:
  void Build(const theme::GoodsFrame& goods) override;

 private:
  static constexpr size_t MaxSkills = 4;
  core::Ref<Image> _owned;
  std::array<core::Ref<Image>, MaxSkills> _skills;
  core::Connection _loading;
};

}  // namespace ui
