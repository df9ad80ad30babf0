#pragma once

#include "metagame/model/items/metagame_item_info.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/framework/client_services.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/shop/cards_grid_cell.h"

namespace metagame {
struct PlayerStoreDeal;
struct TourConfig;
}  // namespace metagame

namespace ui {

class CardProgressBar;
class CardTag;
struct ItemCardInfo;

// A deal of the day: a card for gems, or something for nothing.
struct ShopCardsInfo {
  enum class DealKind : uint8_t { Card, Gift, AdPack };

  DealKind Kind = DealKind::Card;
  std::string PackId;
  std::string ItemId;               // empty: it is no card
  LocalizedString Title, Subtitle;  // the latter of bags: their tour
  assets::SpritePromise Sprite;
  int32_t Price = 0;     // gems
  int32_t Quantity = 0;  // at once; of currencies, too
  metagame::ItemRarity Rarity = metagame::ItemRarity::COMMON;
  std::optional<DualCharacterForms> Forms;  // of a champion who has two
  int32_t Level = 0;                        // that players see; 0: it has none
  ItemAttributes Attributes;
  int32_t CopiesOwned = 0, CopiesForUpgrade = 0;  // 0: there is nothing to upgrade
  bool IsNew = false;                             // the player doesn't have it
  bool IsSoldOut = false, IsPackForUpgrade = false;
  bool ShowsQuantity = false;                        // beside the price
  const metagame::TourConfig* UnlockTour = nullptr;  // null: it can be bought now
};

// Whether one purchase brings the card to its next level. Only where packs are sold as such.
bool IsPackForUpgrade(const Services& services, const metagame::PlayerStoreDeal& deal,
                      const ItemCardInfo& card);

class ShopDealCardsViewCell : public ShopCardsGridViewCell<ShopCardsInfo> {
 public:
  static ShopDealCardsViewCell& Create(theme::Parent parent) {
    return CreateCell<ShopDealCardsViewCell>(parent, "ShopDealCardsViewCell", theme::Tone::Common);
  }

  void SetupCell(ShopCardsInfo info, bool disabled) override;

  assets::SpritePromise CardIcon() const override { return CellInfo().Sprite; }
  int32_t CardQuantity() const override { return CellInfo().Quantity; }

 protected:
  void Build(const theme::GoodsFrame& goods) override;

 private:
  void ShowPicture(const ShopCardsInfo& info);
  void ShowLevel(const ShopCardsInfo& info);
  void ShowPrice();

  core::Ref<CardProgressBar> _copies;
  core::Ref<Text> _quantity, _level, _tour;
  std::array<core::Ref<Image>, 3> _attributes;
  core::Ref<CardTag> _tag;
  core::Ref<Image> _play;
  core::Connection _loading;
};

}  // namespace ui
